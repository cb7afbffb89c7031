/*
 * Two buttons that each send a translated sentence to `showSnack`, which stores it in the
 * container for the snack bar to display. Nothing is drawn here itself, so the messages appear
 * only while a `SnackHost` is mounted on the same container.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { showSnack } from './snack.ts';

const record = text('Encaisser', 'Take the payment', 'تحصيل الدفعة');
const recorded = text(
  'Paiement PAY-000412 enregistré',
  'Payment PAY-000412 recorded',
  'تم تسجيل الدفعة PAY-000412',
);
const printReceipt = text('Imprimer le reçu', 'Print receipt', 'طباعة الوصل');
const move = text('Déplacer', 'Move', 'نقل');
const failed = text(
  'Le déplacement a échoué. Réessayez.',
  'The move failed. Please try again.',
  'فشل النقل. حاول مرة أخرى.',
);

/**
 * Both buttons write to the same provider, so pressing the second while the first message is shown
 * replaces it.
 */
export function Snacks() {
  const t = useText();
  const container = useContainer();
  // Does nothing when pressed, but the snack bar still hides, because it does that before it calls
  // `onPress`.
  const print = { label: t(printReceipt), onPress: () => {} };
  return (
    <Sample name="short message, with an action">
      <IntentButton label={t(move)} onPress={() => showSnack(container, t(failed))} />
      <IntentButton label={t(record)} onPress={() => showSnack(container, t(recorded), { action: print })} />
    </Sample>
  );
}
