import { mdiArrowLeft } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { back } from '#core/l10n/messages.ts';
import { IntentButton } from '../actions/intent-button.tsx';

export function BackButton({ onPress }: { onPress: () => unknown }) {
  const t = useText();
  return (
    <IntentButton
      label={t(back)}
      icon={mdiArrowLeft}
      iconOnly
      intent="neutral"
      variant="transparent"
      onPress={onPress}
      testId="tvx_page.back"
    />
  );
}
