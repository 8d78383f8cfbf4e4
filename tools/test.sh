#!/bin/sh
# Everything that must hold, on a machine that has only Node: installs what is missing, then runs tools/test.ts.
. "$(dirname "$0")/setup.sh"
exec 9<&-

runs() { command -v "$1" >/dev/null 2>&1 && "$1" --version >/dev/null 2>&1; }
playwright() { node node_modules/playwright-core/cli.js "$@"; }
has_chromium() {
  runs "${CHROMIUM:-chromium-headless-shell}" || runs chromium || runs chromium-browser || runs google-chrome ||
    runs "$(node -p 'require("playwright-core").chromium.executablePath()' 2>/dev/null)"
}
has_font() { fc-list :lang=zh 2>/dev/null | grep -q .; }

if ! has_chromium || ! has_font; then
  if [ "$(id -u)" != 0 ] || ! command -v apt-get >/dev/null; then
    echo "The browser tests need Chromium and a Chinese font: sudo apt-get install chromium fontconfig fonts-noto-cjk" >&2
    echo "(on Ubuntu: sudo apt-get install fontconfig fonts-noto-cjk; npx playwright-core install --with-deps chromium)" >&2
    exit 1
  fi
  echo "Installing Chromium and a Chinese font ..."
  export DEBIAN_FRONTEND=noninteractive
  apt-get update -qq
  apt-get install -y -qq --no-install-recommends fontconfig fonts-noto-cjk >/dev/null
  # Ubuntu's own package only leads to a snap, which does not run in containers
  if ! has_chromium && ! grep -qi '^ID=ubuntu' /etc/os-release; then
    apt-get install -y -qq --no-install-recommends chromium-headless-shell >/dev/null ||
      apt-get install -y -qq --no-install-recommends chromium >/dev/null
  fi
  has_chromium || playwright install --with-deps chromium
fi

exec node tools/run.mjs tools/test.ts
