/** The hosts that links in notices may lead to, beside the app's own places: exactly these, without a port. */
export const WEB_HOSTS: readonly string[] = []
