import type { IncomingMessage, ServerResponse } from 'node:http';
import { languageCodeOf } from '#core/l10n/text.ts';
import { secretElementId } from '#platform/host/protocol.ts';

/** Where the app's page comes from: the build, or the development server. */
export interface PageSource {
  /** Answers a request for one of the page's own files, or calls `next`. */
  files(request: IncomingMessage, response: ServerResponse, next: () => void): void;
  html(path: string): Promise<string>;
}

/**
 * The page in the language and theme that were last chosen, so that it starts in them, and with the secret if it may have it.
 */
export function dressed(
  html: string,
  preferences: Readonly<Record<string, string>>,
  secret: string | undefined,
): string {
  const language = languageCodeOf(preferences['app.locale']);
  const theme = preferences['app.theme_mode'];
  const look = [
    `lang="${language}"`,
    `dir="${language === 'ar' ? 'rtl' : 'ltr'}"`,
    `data-theme="${theme === 'light' || theme === 'dark' ? theme : 'system'}"`,
  ];
  const dressed = html.replace(/<html[^>]*>/, `<html ${look.join(' ')}>`);
  if (secret === undefined) return dressed;
  return dressed.replace('</head>', `<meta id="${secretElementId}" content="${secret}" /></head>`);
}
