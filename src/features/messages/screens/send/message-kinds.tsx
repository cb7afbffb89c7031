import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { offeredEventsProvider } from '../../data/message-settings.ts';
import { receivedMoneyProvider } from '../../data/prepare/received-money.ts';
import { kind } from './texts.ts';

interface MessageKindsProps {
  caseId: string;
  /** The kind that was requested. It is offered even if the shop has turned it off. */
  asked: MessageEvent;
  value: MessageEvent;
  onChange: (event: MessageEvent | undefined) => void;
}

/** Chooses the kind of message, if there is more than one. */
export function MessageKinds({ caseId, asked, value, onChange }: MessageKindsProps) {
  const t = useText();
  const offered = useWatch(offeredEventsProvider);
  const received = useWatch(receivedMoneyProvider(caseId)).data ?? 0;
  const events = messageEvents.all.filter(
    (event) => event === asked || (offered.includes(event) && (event !== 'payment_received' || received > 0)),
  );
  if (events.length < 2) return null;
  return (
    <ChipField
      label={t(kind)}
      hideLabel
      value={value}
      onChange={onChange}
      options={events.map((event) => ({
        value: event,
        label: t(messageEvents.labels[event]),
        testId: `send-event-${event}`,
      }))}
    />
  );
}
