import { mdiChatOutline, mdiContentCopy, mdiMessageTextOutline } from '@mdi/js';
import { useState } from 'react';
import { type MessageEvent, messageEvents } from '#core/codes/contacts.ts';
import { useText } from '#core/l10n/language.ts';
import { copy } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type MessageChannel, messageChannels, offeredEventsProvider } from '../../data/message-settings.ts';
import { caseMessageProvider } from '../../data/prepare/case-message.ts';
import type { PreparedMessage } from '../../data/prepare/prepare-message.ts';
import { recordMessage, type Transport } from '../../data/record-message.ts';
import { smsCount } from '../../data/sms-length.ts';
import { letMessageOut } from '../../parts/let-message-out.ts';
import { notifyCustomer } from '../../texts.ts';
import * as texts from './texts.ts';

const longestMessage = 2000;

const ways = {
  whatsapp: { name: 'WhatsApp', icon: mdiChatOutline, transport: 'whatsapp_link' },
  sms: { name: 'SMS', icon: mdiMessageTextOutline, transport: 'device_sms_intent' },
} as const;

/** What somebody has changed of the prepared message. */
interface Changes {
  readonly body?: string;
  readonly to?: string;
}

interface SendMessageSheetProps {
  caseId: string;
  /** What it tells of, unless another kind is chosen. */
  event: MessageEvent;
  channel: MessageChannel;
}

/** Shows the customer's message, lets it be changed, and hands it to the program that sends it. */
export function SendMessageSheet(props: SendMessageSheetProps) {
  const t = useText();
  const close = useClose();
  const [event, setEvent] = useState(props.event);
  const [channel, setChannel] = useState(props.channel);
  const [changes, setChanges] = useState<Changes>({});
  const [isTried, setTried] = useState(false);
  const prepared = useWatch(caseMessageProvider({ caseId: props.caseId, event }));
  const message = prepared.status === 'data' ? prepared.data : undefined;
  const { to = message?.recipients[0], body = message?.texts[channel].body ?? '' } = changes;
  const sending = useSend(message, { to, body: body.trim(), channel });

  function choose(next: MessageEvent | undefined) {
    if (!next) return;
    setEvent(next);
    setChanges({});
  }
  function send(transport: Transport) {
    setTried(true);
    if (body.trim()) sending.run(transport);
  }
  const canSend = to !== undefined;
  const way = ways[channel];
  return (
    <ModalScaffold
      title={t(notifyCustomer)}
      primaryLabel={t(texts.sendBy[channel])}
      primaryIcon={way.icon}
      primaryIntent="communicate"
      onPrimary={canSend ? () => send(way.transport) : undefined}
      busy={sending.busy}
      staysWhileBusy
      cancelLabel={t(texts.later)}
      onClose={() => close()}
      testIds={{ primary: `send-${channel}`, cancel: 'send-later' }}
    >
      <Stack gap={4} testId="send-message-sheet">
        <KindChips asked={props.event} value={event} onChange={choose} />
        {message ? (
          <>
            <Recipient
              message={message}
              value={to}
              onChange={(chosen) => setChanges({ ...changes, to: chosen })}
            />
            <SegmentedChoice
              label={t(texts.sendThrough)}
              value={channel}
              onChange={setChannel}
              options={messageChannels.map((value) => ({ value, label: ways[value].name }))}
              stretch
            />
            <TextField
              label={t(texts.message)}
              value={body}
              onChange={(typed) => setChanges({ ...changes, body: typed })}
              error={isTried && !body.trim() ? t(fieldRequired) : undefined}
              lines={6}
              maxLength={longestMessage}
              dir="auto"
              testId="send-body"
            />
            {channel === 'sms' && <SmsLength text={body} />}
            <div>
              <IntentButton
                label={t(copy)}
                icon={mdiContentCopy}
                intent="neutral"
                variant="outline"
                {...(canSend && !sending.busy && { onPress: () => send('copy') })}
                testId="send-copy"
              />
            </div>
          </>
        ) : (
          <Preparing isFailed={prepared.status !== 'loading'} caseId={props.caseId} event={event} />
        )}
      </Stack>
    </ModalScaffold>
  );
}

interface Outgoing {
  to: string | undefined;
  body: string;
  channel: MessageChannel;
}

/** Closes the sheet once the message has left and is noted. */
function useSend(message: PreparedMessage | undefined, { to, body, channel }: Outgoing) {
  const container = useContainer();
  const close = useClose<string>();
  return useAction(
    async (transport: Transport) => {
      if (!message || to === undefined) return undefined;
      return letMessageOut(container, { transport, to, body }, (sent) =>
        recordMessage(container.read(syncWriterProvider), { ...sent, message, channel, transport, to, body }),
      );
    },
    (id) => id !== undefined && close(id),
  );
}

interface KindChipsProps {
  /** Offered even where the shop does not send it otherwise. */
  asked: MessageEvent;
  value: MessageEvent;
  onChange: (event: MessageEvent | undefined) => void;
}

function KindChips({ asked, value, onChange }: KindChipsProps) {
  const t = useText();
  const offered = useWatch(offeredEventsProvider);
  const events = messageEvents.all.filter((event) => event === asked || offered.includes(event));
  if (events.length < 2) return null;
  return (
    <ChipField
      label={t(texts.kind)}
      hideLabel
      value={value}
      onChange={onChange}
      options={events.map((event) => ({
        ...{ value: event, label: t(messageEvents.labels[event]) },
        testId: `send-event-${event}`,
      }))}
    />
  );
}

interface RecipientProps {
  message: PreparedMessage;
  value: string | undefined;
  onChange: (phone: string) => void;
}

function Recipient({ message: { recipients }, value, onChange }: RecipientProps) {
  const t = useText();
  const format = useFormats();
  const [only, ...others] = recipients;
  if (only === undefined) {
    return (
      <Note tone="danger" size="m" testId="send-invalid-phone">
        {t(texts.noMobile)}
      </Note>
    );
  }
  const named = (phone: string) => t(texts.recipient, { phone: format.phone(phone) });
  if (others.length === 0) return <p>{named(only)}</p>;
  return (
    <SelectField
      label={t(texts.recipient, { phone: '' })}
      hideLabel
      value={value}
      onChange={onChange}
      options={recipients.map((phone) => ({ value: phone, label: named(phone) }))}
      testId="send-to"
    />
  );
}

function SmsLength({ text }: { text: string }) {
  const t = useText();
  const count = smsCount(text);
  return (
    <Stack gap={1}>
      <Note testId="send-segments">{t(texts.smsLength, { count, length: text.length })}</Note>
      {count > 1 && <Note tone="danger">{t(texts.longSms, { count })}</Note>}
    </Stack>
  );
}

function Preparing({ isFailed, ...asked }: { isFailed: boolean; caseId: string; event: MessageEvent }) {
  const t = useText();
  const container = useContainer();
  if (!isFailed) return <ProgressBar label={t(notifyCustomer)} />;
  return (
    <LoadErrorView
      title={t(texts.notPrepared)}
      onRetry={() => container.refresh(caseMessageProvider(asked))}
      compact
    />
  );
}
