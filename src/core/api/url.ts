/** A path with its parts encoded, so that no id can lead elsewhere: ``url`/api/v1/cases/${id}/timeline` ``. */
export function url(strings: TemplateStringsArray, ...parts: readonly (string | number)[]): string {
  return String.raw({ raw: strings }, ...parts.map((part) => encodeURIComponent(part)));
}

/** The server's address without a trailing `/api/v1`, which the paths contain already. */
export function normaliseBaseUrl(address: string): string {
  return address.replace(/\/+$/, '').replace(/\/api\/v1$/, '');
}
