# Shared by ./run, ./test and ./bench: installs what is missing, then
# configures and builds. Everything it prints goes to standard error, so that
# a command's standard output is the program's own.

# install_packages LISTS...
#
# The lists are files like packages.txt, which explains their format.
install_packages() {
  local wanted=() missing=() package command states name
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
  local sudo=()
  [ "$(id -u)" -eq 0 ] || sudo=(sudo)
  "${sudo[@]}" apt-get update -q
  "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get satisfy -q -y --no-install-recommends "${missing[@]}"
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
