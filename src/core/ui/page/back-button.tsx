/*
 * Draws the arrow button that leads back, with a translated label, and leaves what a press does to
 * its caller.
 */
import { mdiArrowLeft } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { back } from '#core/l10n/messages.ts';
import { IconButton } from '../actions/icon-button.tsx';

export function BackButton({ onPress }: { onPress: () => unknown }) {
  const t = useText();
  return <IconButton label={t(back)} icon={mdiArrowLeft} onPress={onPress} testId="tvx_page.back" />;
}
