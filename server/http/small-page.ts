import { html, raw } from 'hono/html';
import type { Language } from '#core/l10n/text.ts';
import palette from '../../src/core/ui/theme/palette.css?raw';
import letters from '../../src/core/ui/theme/type.css?raw';
import own from './small-page.css?raw';

const looks = [palette, letters, own].join('\n');

/** A page that the server itself shows to whoever opens a link. The first button of a form is the main one. */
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
