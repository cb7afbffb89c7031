/*
 * Renders a close icon whose label names the part, so that several of them in one list can be told
 * apart.
 */
import { mdiClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { removePart } from './texts.ts';

export function RemovePartButton({ name, onPress }: { name: string; onPress: () => void }) {
  const t = useText();
  return <IconButton label={t(removePart, { name })} icon={mdiClose} size="m" onPress={onPress} />;
}
