# Shared by ./run, ./test and ./bench: installs what is missing, then
# configures and builds. Everything it prints goes to standard error, so that
# a command's standard output is the program's own.

# A container's first process gets only signals that it handles, and neither ctest nor the game in text handles any. So
# they don't take this shell's place there, and it ends them.
if [ $$ -eq 1 ]; then
  trap 'kill $!; wait; exit 130' HUP INT TERM
  env --chdir="$OLDPWD" --default-signal=INT,QUIT bash "$0" "$@" <&0 &
  wait $!
  exit
fi

# The compiler's cache, npm and fluidsynth keep files at home, where the user of a container may not write. The key to
# the display stays where it was.
if [ ! -w "${HOME:-}" ]; then
  export XAUTHORITY=${XAUTHORITY:-${HOME:-}/.Xauthority} HOME=$PWD/build/home
  mkdir -p "$HOME"
fi

# install_packages LISTS...
#
# The lists are files like packages.txt, which explains their format.
install_packages() {
  local wanted=() missing=() package command states name list
  while read -r package command; do
    case "$package" in ''|'#'*) continue ;; esac
    [ -n "$command" ] && command -v "$command" >/dev/null || wanted+=("$package")
  done < <(cat "$@")
  states=" $(dpkg-query -W -f='${Package}=${db:Status-Status} ' ${wanted[@]//|/ } 2>/dev/null || true)"
  for package in "${wanted[@]}"; do
    for name in ${package//|/ }; do
      [[ $states == *" $name=installed "* ]] && continue 2
    done
    missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  list=$(printf ', %s' "${missing[@]}")
  install_as_root "${list:2}" && return
  echo "These packages are missing. Root can install them by these commands:" >&2
  echo "  dpkg --configure -a; apt-get update; apt-get install --fix-broken" >&2
  echo "  apt-get satisfy --no-install-recommends '${list:2}'" >&2
  return 1
}

# install_as_root PACKAGES
#
# The packages are separated by commas, with a | between those of which one is enough.
#
# apt gets folders of its own. In the usual ones the system may be fetching its own updates, for which apt doesn't wait,
# or list the disc that it was installed from, for which apt would ask. Only dpkg's lock is shared, and waited for. A
# source that can't be read doesn't matter if the others have the packages. After an installation that was cut off, by
# whomever, apt refuses any other until that is mended.
install_as_root() {
  local commands='
    folder=$(mktemp -d -p /var/tmp) || exit
    trap "rm -rf $folder" EXIT
    trap exit HUP INT TERM
    chmod 755 $folder
    install -d -o _apt $folder/lists/partial $folder/archives/partial
    export DEBIAN_FRONTEND=noninteractive
    own="-o Dir::State::Lists=$folder/lists -o Dir::Cache=$folder"
    apt-get $own update
    get="apt-get $own -o DPkg::Lock::Timeout=1800 -y"
    satisfy() { $get satisfy --no-install-recommends'" '$1'"'; }
    satisfy && exit
    [ -n "$(ls /var/lib/dpkg/updates; dpkg --audit)" ] || exit
    PATH=$PATH:/usr/sbin:/sbin dpkg --configure -a
    $get install --fix-broken --no-remove
    satisfy'
  if [ "$(id -u)" -eq 0 ]; then
    sh -c "$commands"
  elif command -v sudo > /dev/null && sudo true; then
    sudo sh -c "$commands"
  elif [ ! -t 0 ]; then
    return 1 # nobody can type root's password, and su would wait for it
  else
    # Where Debian was installed with a password for root, users have no rights to sudo.
    echo "Root's password is needed to install what is missing." >&2
    su - -s /bin/sh -c "$commands"
  fi
}

# Prints how many compilers may run at once: one on each core, but also only one
# for each 1.5 GB available. The largest units take up to 1.8 GB and most less
# than one, and without memory the system ends a compiler.
count_jobs() {
  awk -v cores="$(nproc)" '/^MemAvailable/ {
    jobs = int($2 / 1024 / 1024 / 1.5)
    print jobs < 1 ? 1 : jobs < cores ? jobs : cores
  }' /proc/meminfo
}

# adopt_folder FOLDER
#
# To be called before CMake. The build files name the checkout's own folder, so after that was moved or copied they must
# be made anew. CMake refuses to do so while its cache names the old folder; the rest of the cache, with the settings,
# stays.
adopt_folder() {
  local cache=$1/CMakeCache.txt
  [ -f "$cache" ] || return 0
  [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ] && return
  sed -i '/^\(CMAKE_HOME_DIRECTORY\|CMAKE_CACHEFILE_DIR\|LINKS_WITH_MOLD\):/d' "$cache"
  rm -f "$1/build.ninja" "$1"/CMakeFiles/*/*.gch # ccache finds no object if an old precompiled header is there
}

# check_place FOLDER
#
# Says it in a line if nothing can be built where the checkout or the build's folder is.
check_place() {
  local unfit='[]#$;"\|*?<>'
  if [[ $PWD == *["$unfit"]* ]]; then
    echo "CMake can't build in $PWD, since the path has one of these characters: $unfit" >&2
    return 1
  fi
  local link=$1/link$$
  ln -s "$PWD" "$link" 2> /dev/null || touch "$link" || return # touch tells why if nothing can be written there
  [ "$link" -ef . ] && rm "$link" && return
  rm "$link"
  echo "The build needs symbolic links, which most sticks and shared folders lack. Move $PWD to a disk of Linux's" \
    "own, such as your home." >&2
  return 1
}

# build_tree FOLDER PRESET TARGETS...
#
# CMakePresets.json has the presets, and their folders.
build_tree() {
  local folder=$1 preset=$2
  shift 2
  mkdir -p "$folder"
  check_place "$folder"
  install_packages packages.txt >&2
  # Two builds at once would write the same files. The compilers hold the lock too, since they may outlive this shell.
  (
    flock --nonblock 9 || { echo "Waiting for another build in $folder"; flock 9; }
    adopt_folder "$folder"
    # Ninja itself runs CMake again when that is needed.
    [ -f "$folder/build.ninja" ] || cmake --preset "$preset" > /dev/null
    cmake --build "$folder" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$(count_jobs)}" --target "$@"
  ) >&2 9> "$folder/building.lock"
}
