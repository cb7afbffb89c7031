import { ApiError } from '#core/api/api-error.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { errorText } from '#core/l10n/error-text.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import type { Text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { showSnack } from './snack.ts';

/**
 * Shows briefly why an action failed, and logs unexpected errors. `otherwise` is the message for errors without words of their
 * own. `useAction` does this by itself.
 *
 *     catch (error) { showFailure(container, error, moveFailed); }
 */
export function showFailure(
  container: Pick<Container, 'read' | 'set'>,
  error: unknown,
  otherwise?: Text,
): void {
  noteFailure(container, error);
  tellFailure(container, error, otherwise);
}

/** The same for an error that is already logged. The end of a session is not mentioned, as the sign-in page explains it. */
export function tellFailure(
  container: Pick<Container, 'read' | 'set'>,
  error: unknown,
  otherwise?: Text,
): void {
  const isKnown = !isOffline(container.read(currentSessionProvider));
  if (isKnown && error instanceof ApiError && error.kind === 'unauthenticated') return;
  showSnack(container, errorText(container.read(languageProvider), error, otherwise));
}
