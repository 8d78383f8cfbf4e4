#!/bin/sh
# Builds the app and serves it together with the cloud service; the address is printed.
. "$(dirname "$0")/setup.sh"
npx vite build --logLevel warn
exec node tools/run.mjs service/main.ts
