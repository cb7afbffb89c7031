import { ApiError } from '#core/api/api-error.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { errorText } from '#core/l10n/error-text.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import type { Text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { showSnack } from './snack.ts';

/**
 * Tells for a moment why an action failed, and leaves a trace of what should not have happened. `otherwise` is said of
 * an error that has no words of its own. `useAction` does it by itself.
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

/** Says what went wrong where that was logged already. That a session has ended, the page says to which it leads. */
export function tellFailure(
  container: Pick<Container, 'read' | 'set'>,
  error: unknown,
  otherwise?: Text,
): void {
  const isKnown = !isOffline(container.read(currentSessionProvider));
  if (isKnown && error instanceof ApiError && error.kind === 'unauthenticated') return;
  showSnack(container, errorText(container.read(languageProvider), error, otherwise));
}
