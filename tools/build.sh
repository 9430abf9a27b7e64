# Shared by ./run, ./test and ./bench: installs what is missing, then
# configures and builds. Everything it prints goes to standard error, so that
# a command's standard output is the program's own.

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
  echo "These packages are missing. Root can install them by this command:" >&2
  echo "  apt-get update; apt-get satisfy --no-install-recommends '${list:2}'" >&2
  return 1
}

# install_as_root PACKAGES
#
# The packages are separated by commas, with a | between those of which one is enough.
#
# apt gets folders of its own. In the usual ones the system may be fetching its own updates, for which apt doesn't wait,
# or list the disc that it was installed from, for which apt would ask. Only dpkg's lock is shared, and waited for. A
# source that can't be read doesn't matter if the others have the packages.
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
    apt-get $own -o DPkg::Lock::Timeout=1800 satisfy -y --no-install-recommends'" '$1'"
  if [ "$(id -u)" -eq 0 ]; then
    sh -c "$commands"
  elif command -v sudo > /dev/null && sudo true; then
    sudo sh -c "$commands"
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

# build_tree FOLDER PRESET TARGETS...
#
# CMakePresets.json has the presets, and their folders.
build_tree() {
  local folder=$1 preset=$2
  shift 2
  {
    install_packages packages.txt
    # Ninja itself runs CMake again when that is needed.
    [ -f "$folder/build.ninja" ] || cmake --preset "$preset" > /dev/null
    cmake --build "$folder" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$(count_jobs)}" --target "$@"
  } >&2
}
