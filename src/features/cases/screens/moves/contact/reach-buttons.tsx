/*
 * Two buttons for reaching the customer, by phone or by message. Both only start something: the
 * call is reported to the caller through `onCall`, while the message opens in a dialog of the
 * messages feature and reports nothing back here.
 */
import { mdiMessageTextOutline, mdiPhoneOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { messageModes } from '#features/messages/data/index.ts';
import { notifyCustomer, openCaseMessage } from '#features/messages/index.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import * as texts from './texts.ts';

export function CallButton({ phone, onCall }: { phone: string; onCall: () => void }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  function call() {
    // Runs before the phone is asked to dial, so the caller already knows of the call when the
    // number is passed on.
    onCall();
    callPhone(container, phone);
  }
  return (
    <IntentButton
      label={t(texts.callNumber, { phone: format.phone(phone) })}
      icon={mdiPhoneOutline}
      intent="communicate"
      variant="outline"
      onPress={call}
      testId="contact-call"
    />
  );
}

/** Sends the customer the message that their device is ready. The message then counts as the contact. */
export function WriteButton({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const container = useContainer();
  // A demo repair gets no button, whatever the member's permissions are.
  const mayWrite = useWatch(currentPermissionsProvider).has('cases.edit') && !repair.demo;
  const isOff = useWatch(messageModes.ready_for_pickup) === 'off';
  // The shop can turn this message off, which hides the button even for a member who may edit.
  // Both values are watched, so it appears or disappears as they change.
  if (!mayWrite || isOff) return null;
  return (
    <IntentButton
      label={t(notifyCustomer)}
      icon={mdiMessageTextOutline}
      intent="communicate"
      variant="outline"
      onPress={() => openCaseMessage(container, repair.id, 'ready_for_pickup')}
      testId="contact-message"
    />
  );
}
