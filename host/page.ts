import type { IncomingMessage, ServerResponse } from 'node:http';
import { languageCodeOf } from '#core/l10n/text.ts';
import { type DeviceFacts, factsElementId } from '#platform/host/protocol.ts';

/** Where the app's page comes from: the build, or the development server. */
export interface PageSource {
  /** Answers a request for one of the page's own files, or calls `next`. */
  files(request: IncomingMessage, response: ServerResponse, next: () => void): void;
  html(path: string): Promise<string>;
}

/**
 * The page with what it must know before it draws anything: what it runs on, and the language and theme chosen last.
 */
export function withFacts(html: string, facts: DeviceFacts): string {
  const language = languageCodeOf(facts.preferences['app.locale']);
  const theme = facts.preferences['app.theme_mode'];
  const look = [
    `lang="${language}"`,
    `dir="${language === 'ar' ? 'rtl' : 'ltr'}"`,
    `data-theme="${theme === 'light' || theme === 'dark' ? theme : 'system'}"`,
  ];
  const json = JSON.stringify(facts).replaceAll('<', '\\u003c');
  return html
    .replace(/<html[^>]*>/, () => `<html ${look.join(' ')}>`)
    .replace(
      '</head>',
      () => `<script type="application/json" id="${factsElementId}">${json}</script></head>`,
    );
}
