#!/bin/sh
# Builds the app and serves it; the address is printed. A taken port is passed over, also one that an earlier start has.
. "$(dirname "$0")/setup.sh"
npx vite build --logLevel warn
exec node node_modules/vite/bin/vite.js preview --bypass-lock
