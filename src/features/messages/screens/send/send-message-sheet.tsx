/*
 * Lets the user look over a prepared message, change its kind, number, channel or text, and then
 * send or copy it. The prepared message comes from a provider keyed by repair and event, while the
 * form holds what the user has changed; whatever is undefined there falls back to the prepared
 * values. The result goes to `useSendMessage`, which lets the message out, records it and closes
 * the sheet. The texts as first read are kept apart from the current ones, so a change to the
 * repair never swaps the text under the user's eyes but appears as a note.
 */
import { mdiChatOutline, mdiContentCopy, mdiMessageTextOutline, mdiRefresh } from '@mdi/js';
import { useState } from 'react';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { copy } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { confirmLeaving, useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type MessageChannel, messageChannels } from '../../data/message-settings.ts';
import { caseMessageProvider } from '../../data/prepare/case-message.ts';
import type { PreparedMessage } from '../../data/prepare/prepare-message.ts';
import type { Transport } from '../../data/record-message.ts';
import { smsCount } from '../../data/sms-length.ts';
import { MessageKinds } from './message-kinds.tsx';
import { Recipient } from './recipient.tsx';
import styles from './send-message-sheet.module.css';
import * as texts from './texts.ts';
import { useSendMessage } from './use-send-message.ts';

const longestMessage = 2000;

/**
 * Ties each channel to its name, its icon and the transport that the primary button uses. Copying
 * is not listed, because it is a transport but not a channel: a copied message keeps the channel
 * that is selected at that moment.
 */
const ways = {
  whatsapp: { name: 'WhatsApp', icon: mdiChatOutline, transport: 'whatsapp_link' },
  sms: { name: 'SMS', icon: mdiMessageTextOutline, transport: 'device_sms_intent' },
} as const;

/**
 * What the user has chosen or typed. In the optional fields, undefined means “as prepared”, which
 * is not the same as an empty body: that one has been cleared by the user and stays empty.
 */
interface Typed {
  readonly event: MessageEvent;
  readonly channel: MessageChannel;
  /** Undefined while the prepared text is unchanged. */
  readonly body: string | undefined;
  /** The prepared texts when the user began to edit. The current ones may contain another price, for example. */
  readonly changedFrom: PreparedMessage['texts'] | undefined;
  /**
   * Undefined until a number is picked; the first recipient is used meanwhile.
   */
  readonly to: string | undefined;
}

/**
 * Resets what belongs to one prepared message. The channel is left out on purpose, so it survives
 * a change of kind.
 */
const unchanged = { body: undefined, changedFrom: undefined, to: undefined };

interface SendMessageSheetProps {
  caseId: string;
  /** The kind of message at first. The user can choose another one. */
  event: MessageEvent;
  channel: MessageChannel;
}

/** Shows a message to the customer, lets the user edit it, and opens the program that sends it. */
export function SendMessageSheet(props: SendMessageSheetProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  // The name in `of` is built from the event in the props, not the chosen one, so it stays the
  // same when the user switches to another kind.
  const form = useForm<Typed>(
    { event: props.event, channel: props.channel, ...unchanged },
    // Each button sends the message in its own way.
    { of: `message ${props.caseId} ${props.event}`, save: async () => false },
  );
  const { event, channel } = form.values;
  // Holds back the error for an empty text until the user has tried to send.
  const [isTried, setTried] = useState(false);
  // Follows the event chosen in the form, so another kind loads its own message. Until that one is
  // there, `message` is undefined and the sheet shows `Preparing` instead of the fields.
  const prepared = useWatch(caseMessageProvider({ caseId: props.caseId, event }));
  const message = prepared.status === 'data' ? prepared.data : undefined;
  const [read, setRead] = useTextsAsRead(message);
  // The order matters, because the default of `body` uses `changedFrom`. With nothing typed and
  // the channel “sms”, `changedFrom` is `read` and `body` is the prepared SMS text; switching to
  // WhatsApp then shows the prepared WhatsApp text. Once something is typed, `body` comes from the
  // form and stays the same on both channels.
  const {
    to = message?.recipients[0],
    changedFrom = read,
    body = changedFrom?.[channel].body ?? '',
  } = form.values;
  // Trimmed only on the way out: the field keeps the spaces as typed, so that a space at the end
  // does not vanish while somebody is writing.
  const sending = useSendMessage(message, { to, body: body.trim(), channel });
  // Only an edited text counts as something to lose. Another number or channel does not make the
  // sheet ask before it closes.
  const leave = useLeaveGuard(form.values.body !== undefined, close, {
    interrupt: form.interrupt,
    isSaving: sending.isRunning,
  });

  /** Another kind has another text, which takes the place of what somebody has written. */
  async function chooseKind(next: MessageEvent | undefined) {
    // Choosing the current kind again must not reset the form, or it would throw away the typed
    // text.
    if (!next || next === event) return;
    if (form.values.body === undefined || (await confirmLeaving(container)))
      form.change({ event: next, ...unchanged });
  }

  function send(transport: Transport) {
    // Comes before the check, so that an empty text shows its error instead of the button seeming
    // to do nothing.
    setTried(true);
    if (body.trim()) sending.run(transport);
  }
  // `useSendMessage` does nothing without a recipient, so both the primary button and the copy
  // button lose their handler in that case.
  const canSend = to !== undefined;
  const way = ways[channel];
  return (
    <ModalScaffold
      title={t(texts.title)}
      primaryLabel={t(texts.sendBy[channel])}
      primaryIcon={way.icon}
      primaryIntent="communicate"
      onPrimary={canSend ? () => send(way.transport) : undefined}
      busy={sending.busy}
      staysWhile={sending.isRunning}
      cancelLabel={t(texts.later)}
      onClose={leave}
      testIds={{ primary: `send-${channel}`, cancel: 'send-later' }}
    >
      <Stack gap={4} testId="send-message-sheet">
        <MessageKinds caseId={props.caseId} asked={props.event} value={event} onChange={chooseKind} />
        {message ? (
          <>
            <Recipient message={message} value={to} onChange={(chosen) => form.change({ to: chosen })} />
            <SegmentedChoice
              label={t(texts.sendThrough)}
              value={channel}
              onChange={(chosen) => form.change({ channel: chosen })}
              options={messageChannels.map((value) => ({ value, label: ways[value].name }))}
              stretch
            />
            <TextField
              label={t(texts.message)}
              value={body}
              onChange={(typed) => form.change({ changedFrom, body: typed })}
              error={isTried && !body.trim() ? t(fieldRequired) : undefined}
              lines={6}
              maxLength={longestMessage}
              keepsMarks
              dir={message.language === 'ar' ? 'rtl' : 'ltr'}
              testId="send-body"
            />
            {changedFrom && changedFrom[channel].body !== message.texts[channel].body && (
              <Stack gap={1}>
                <Note tone="danger" testId="send-outdated">
                  {t(texts.preparedAnew, { text: isolate(message.texts[channel].body) })}
                </Note>
                <div>
                  <IntentButton
                    label={t(texts.takeNewText)}
                    icon={mdiRefresh}
                    intent="neutral"
                    variant="outline"
                    onPress={() => {
                      // Both resets are needed. Without the first, the body would fall back to the
                      // old text as read; without the second, the form would keep the typed body
                      // and the old `changedFrom`, and the note would stay.
                      setRead(message);
                      form.change({ body: undefined, changedFrom: undefined });
                    }}
                    testId="send-take-new"
                  />
                </div>
              </Stack>
            )}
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
          <div className={styles.preparing}>
            <Preparing isFailed={prepared.status !== 'loading'} caseId={props.caseId} event={event} />
          </div>
        )}
      </Stack>
    </ModalScaffold>
  );
}

/** The prepared texts as somebody read them first. They stay, even if the repair changes meanwhile. */
function useTextsAsRead(message: PreparedMessage | undefined) {
  // Starts with the message if it is already loaded, as it is when `openCaseMessage` has waited
  // for it, and otherwise as undefined.
  const [read, setRead] = useState(message);
  // Setting state while rendering makes React render again at once; it ends there because the
  // events are then equal. A new price for the same event does not pass this check, so the old
  // text stays and the sheet can compare the two. Another event does pass, and its texts replace
  // the ones read before.
  if (message && read?.event !== message.event) setRead(message);
  return [(read ?? message)?.texts, setRead] as const;
}

/**
 * A count of 1 gives only the line with the numbers. From 2 on, a warning is added: a count of 3
 * says that the message will go out as 3 SMS.
 */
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

/**
 * Apart from `isFailed`, the props are exactly the key of the provider, so a retry refreshes the
 * entry that the sheet is watching. A further prop would end up in that key unless it is taken out
 * as well.
 */
function Preparing({ isFailed, ...asked }: { isFailed: boolean; caseId: string; event: MessageEvent }) {
  const t = useText();
  const container = useContainer();
  if (!isFailed) return <ProgressBar label={t(texts.title)} />;
  return (
    <LoadErrorView
      title={t(texts.notPrepared)}
      onRetry={() => container.refresh(caseMessageProvider(asked))}
      compact
    />
  );
}
