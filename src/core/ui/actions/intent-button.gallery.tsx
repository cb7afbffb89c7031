/*
 * Lays out the looks of `IntentButton` side by side, so that a change to its styles can be judged
 * by eye. The samples cross each variant with each intent, then go through sizes, icons, shortcuts
 * and a label too long for its place. The buttons do nothing when pressed, but most still get an
 * empty `onPress`, because a button without one is disabled. That is also how the disabled samples
 * are made.
 */
import { mdiContentSave, mdiPrinter, mdiWhatsapp } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { type Intent, IntentButton } from './intent-button.tsx';

const save = text('Enregistrer', 'Save', 'حفظ');
/**
 * Used for buttons with only an icon, where it becomes the accessible name and the text of the
 * tooltip.
 */
const print = text('Imprimer', 'Print', 'طباعة');
/**
 * Joins the name in the tooltip, on a second line.
 */
const labelSize = text('Étiquette 50 × 30 mm', 'Label 50 × 30 mm', 'ملصق 50 × 30 مم');
/**
 * Long in all three languages, so that it has to cope with a box 240 pixels wide whichever is
 * chosen.
 */
const tellCustomer = text(
  'Prévenir le client que son appareil est prêt à récupérer',
  'Tell the customer that the device is ready for pickup',
  'إبلاغ الزبون بأن جهازه جاهز للاستلام',
);
/**
 * The type rejects a name that is not an intent, but does not notice one that is left out. A new
 * intent has to be added here to appear.
 */
const intents: Intent[] = ['primary', 'positive', 'communicate', 'print', 'warning', 'danger', 'neutral'];
/**
 * `as const` keeps the literal names. As plain strings they would not fit the `variant` prop.
 */
const variants = ['filled', 'subtle', 'outline', 'transparent'] as const;

/**
 * Each variant gets nine buttons: one for each of the seven intents, then a disabled and a busy
 * one, both in the default `primary`.
 */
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
      </Sample>
      <Sample name="icon only, with more to say, busy, disabled">
        {(['s', 'm', 'l', 'xl'] as const).map((size) => (
          <IntentButton
            key={size}
            label={t(print)}
            size={size}
            icon={mdiPrinter}
            iconOnly
            intent="print"
            onPress={() => {}}
          />
        ))}
        <IntentButton
          label={t(print)}
          tooltip={t(labelSize)}
          icon={mdiPrinter}
          iconOnly
          intent="print"
          variant="outline"
          onPress={() => {}}
        />
        <IntentButton label={t(print)} icon={mdiPrinter} iconOnly intent="print" loading onPress={() => {}} />
        <IntentButton label={t(print)} icon={mdiPrinter} iconOnly intent="print" />
      </Sample>
      <Sample name="a long label in a narrow place">
        <div style={{ width: 240 }}>
          <IntentButton label={t(tellCustomer)} icon={mdiWhatsapp} intent="communicate" onPress={() => {}} />
        </div>
      </Sample>
    </>
  );
}
