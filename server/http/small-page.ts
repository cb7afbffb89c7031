import { readFileSync } from 'node:fs';
import { html, raw } from 'hono/html';
import type { Language } from '#core/l10n/text.ts';

const theme = '../../src/core/ui/theme';
const looks = [`${theme}/palette.css`, `${theme}/type.css`, './small-page.css']
  .map((file) => readFileSync(new URL(file, import.meta.url), 'utf8'))
  .join('\n');

/** A page that this server shows by itself, to whoever opens a link of it. The first button of a form is the main one. */
export function smallPage(language: Language, message: string, form: ReturnType<typeof html> | '' = '') {
  return html`<!doctype html>
    <html lang="${language}" dir="${language === 'ar' ? 'rtl' : 'ltr'}">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>Tolvanix</title>
        <style>
          ${raw(looks)}
        </style>
      </head>
      <body>
        <main>
          <h1>Tolvanix</h1>
          <p>${message}</p>
          ${form}
        </main>
      </body>
    </html>`;
}
