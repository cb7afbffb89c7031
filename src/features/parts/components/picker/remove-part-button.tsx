import { mdiClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { removePart } from './texts.ts';

/** Takes a part off the list that somebody fills. */
export function RemovePartButton({ name, onPress }: { name: string; onPress: () => void }) {
  const t = useText();
  return (
    <IntentButton
      label={t(removePart, { name })}
      icon={mdiClose}
      iconOnly
      intent="neutral"
      variant="transparent"
      size="m"
      onPress={onPress}
    />
  );
}
