# Read by start.sh and test.sh: goes to the project's folder and installs its packages when they are missing or
# older than the lock file.
set -e
cd "$(dirname "$0")/.."

if ! node -e 'const [a, b] = process.versions.node.split("."); process.exit(a > 20 || (a == 20 && b >= 19) ? 0 : 1)' 2>/dev/null; then
  echo "Node 20.19 or later is needed (https://nodejs.org)." >&2
  exit 1
fi

# of several that start together each installs and builds when the one before has done so; `exec 9<&-` lets the next begin
exec 9<package-lock.json
if command -v flock >/dev/null; then flock 9; fi

if [ ! -e node_modules/.package-lock.json ] || [ package-lock.json -nt node_modules/.package-lock.json ]; then
  echo "Installing packages ..."
  # npm keeps what it fetches in the home folder, and a user made for the service may have none
  [ -w ~ ] || export npm_config_cache="$PWD/.cache/npm"
  # the build needs all of them, also where NODE_ENV or npm's settings leave some out
  npm ci --include=dev --no-audit --no-fund --loglevel=error
  touch node_modules/.package-lock.json
fi
