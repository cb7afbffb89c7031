import { mdiContentSave, mdiPrinter } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { type Intent, IntentButton } from './intent-button.tsx';

const save = text('Enregistrer', 'Save', 'حفظ');
const intents: Intent[] = ['primary', 'positive', 'communicate', 'print', 'warning', 'danger', 'neutral'];
const variants = ['filled', 'subtle', 'outline', 'transparent'] as const;

export function IntentButtonGallery() {
  const t = useText();
  return (
    <>
      {variants.map((variant) => (
        <Sample key={variant} name={variant}>
          {intents.map((intent) => (
            <IntentButton key={intent} label={t(save)} intent={intent} variant={variant} onPress={() => {}} />
          ))}
          <IntentButton label={t(save)} variant={variant} />
          <IntentButton label={t(save)} variant={variant} loading onPress={() => {}} />
        </Sample>
      ))}
      <Sample name="sizes, icon, shortcut">
        {(['s', 'm', 'l', 'xl'] as const).map((size) => (
          <IntentButton
            key={size}
            label={t(save)}
            size={size}
            icon={mdiContentSave}
            shortcut="Ctrl+S"
            onPress={() => {}}
          />
        ))}
        <IntentButton label={t(save)} icon={mdiPrinter} iconOnly intent="print" onPress={() => {}} />
      </Sample>
    </>
  );
}
