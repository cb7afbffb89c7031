import { html } from 'hono/html';

/** A page that this server shows by itself, to whoever opens a link of it. */
export function smallPage(message: string, form: ReturnType<typeof html> | '' = '') {
  return html`<!doctype html>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Tolvanix</title>
    <body dir="auto" style="font: 1.1rem system-ui; max-width: 30rem; margin: 4rem auto; padding: 0 1rem">
      <p>${message}</p>
      ${form}
    </body>`;
}
