/*
 * Shows one support ticket as a conversation, with a form to reply and a button to close it.
 * TicketScreen loads the ticket, repeats the loading while the ticket is open, and hands the data
 * to Conversation. Conversation sends replies and the closing through the support API and keeps no
 * copy of the messages. It asks its parent to reload instead, so new content arrives through the
 * provider.
 */
import { mdiLockOutline, mdiSend } from '@mdi/js';
import { useEffect, useRef } from 'react';
import { ticketCategories } from '#core/codes/support.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { send } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormActionBar } from '#core/ui/form/form-action-bar.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { useRepeat } from '#core/ui/timers/use-repeat.ts';
import { AttachmentsField } from '../../components/attachments-field.tsx';
import { type Message, supportApiProvider, supportTicketProvider } from '../../data/support-api.ts';
import { statusName, type Ticket } from '../../data/ticket.ts';
import * as words from '../../texts.ts';
import { MessageBubble } from './message-bubble.tsx';
import * as texts from './texts.ts';

/** A conversation with support. */
export function TicketScreen({ ticketId }: { ticketId: string }) {
  const t = useText();
  const container = useContainer();
  // The provider is specific to this ticket id, so the watch and the reload below must use the
  // same one.
  const provider = supportTicketProvider(ticketId);
  const ticket = useWatch(provider);
  // Serves the timer, the retry button and Conversation alike. The timer gets no interval until
  // data is there and none once the status is closed, so a closed ticket is no longer polled.
  const reload = () => container.refresh(provider);
  // Looks for new answers while the page is open.
  useRepeat(ticket.data && ticket.data.status !== 'closed' ? 10_000 : undefined, reload);
  // Data is tested before the status, so Conversation stays in place as long as there is a ticket
  // to show. The skeleton and the error view appear only without data.
  if (ticket.data) return <Conversation ticket={ticket.data} onChanged={reload} />;
  return (
    <Page title={t(texts.conversation)}>
      {ticket.status === 'error' ? (
        <OnlineErrorView
          error={ticket.error}
          title={t(texts.ticketNotFound)}
          offline={t(words.needsInternet)}
          onRetry={reload}
          name="support-ticket"
        />
      ) : (
        <Skeleton variant="detail" count={3} padding={0} />
      )}
    </Page>
  );
}

/**
 * The blank starting values of the reply form. The message with the same name in texts is what the
 * user reads when such a reply is submitted.
 */
const emptyReply: Message = { body: '', attachments: [] };

/**
 * Either text or a file is enough. A body of spaces without attachments is refused, while the same
 * body with one file passes. The problem is reported on the body, as that is the field the user
 * sees first.
 */
const checkReply = ({ body, attachments }: Message): Problems<Message> => ({
  body: !body.trim() && attachments.length === 0 ? texts.emptyReply : undefined,
});

interface ConversationProps {
  ticket: Ticket;
  /**
   * Asks for the ticket to be loaded again after something was changed on the server.
   */
  onChanged: () => void;
}

/**
 * Once the status is closed, the close button, the footer and the reply form all disappear, and a
 * note takes the place of the form.
 */
function Conversation({ ticket, onChanged }: ConversationProps) {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const api = container.read(supportApiProvider);
  const { id: ticketId, number, subject, category, status, messages } = ticket;
  const isClosed = status === 'closed';
  const reply = useForm(emptyReply, {
    check: checkReply,
    // Two ids are involved: the first comes from the form and belongs to this sending, the second
    // names the ticket.
    save: (message, { id }) => api.replyToTicket(id, ticketId, message),
    failed: words.sendingFailed,
    // The page stays open after sending, unlike the form for a new ticket, so the form has to be
    // cleared here for the next reply. The sent message is not added locally; it shows up once the
    // reload brings it.
    done() {
      reply.discard();
      onChanged();
    },
  });
  // The API is called only after the user agrees in the dialog, because a closed ticket takes no
  // more replies.
  const closing = useAction(async () => {
    const isSure = await confirmDanger(container, {
      title: t(texts.closeThisTicket),
      message: t(texts.noMoreReplies),
      confirmLabel: t(texts.closeTicket),
    });
    if (isSure) await api.closeTicket(ticketId);
  }, onChanged);
  // While a reply is being sent or the ticket is being closed, both buttons lose their handlers.
  // This keeps a reply and a closing from running at the same time.
  const isBusy = reply.busy || closing.busy;
  // Text left over in the form of a closed ticket can no longer be sent, so it does not hold the
  // user back.
  useLeaveGuard(reply.dirty && !isClosed, navigator.pop, { interrupt: reply.interrupt });
  // Only the user's own messages are counted. With five messages, two of them from support, this
  // gives 3. A new answer found by the timer leaves it at 3 and the page does not jump, while a
  // sent reply makes it 4 and scrolls.
  const end = useEndInSight(messages.filter(({ isFromSupport }) => !isFromSupport).length);

  // The send button sits in the footer, outside the Form element, so it calls reply.submit itself.
  return (
    <Page
      title={isolate(`#${number}`)}
      actions={
        isClosed
          ? []
          : [
              {
                label: t(texts.closeTicket),
                icon: mdiLockOutline,
                intent: 'danger',
                ...(!isBusy && { onPress: closing.run }),
                testId: 'support-close',
              },
            ]
      }
      maxWidth={800}
      footer={
        !isClosed && (
          <FormActionBar
            label={t(send)}
            icon={mdiSend}
            onPress={isBusy ? undefined : reply.submit}
            loading={reply.busy}
            testId="support-reply-send"
            message={<FormMessage form={reply} testId="support-reply-error" />}
          />
        )
      }
    >
      <Stack gap={4}>
        <Stack gap={1}>
          <h2 dir="auto">{subject}</h2>
          <Note size="m">{joinFacts([t(ticketCategories.labels[category]), t(statusName(status))])}</Note>
        </Stack>
        <Stack as="ol">
          {messages.map((message) => (
            <MessageBubble key={message.id} message={message} />
          ))}
        </Stack>
        {isClosed ? (
          <Note size="m">{t(words.ticketIsClosed)}</Note>
        ) : (
          <Form form={reply}>
            <Stack>
              <TextField
                {...reply.field('body')}
                label={t(texts.reply)}
                required={reply.values.attachments.length === 0}
                lines={2}
                maxLength={textLimits.ticket.body}
                testId="support-reply"
              />
              <AttachmentsField {...reply.field('attachments')} />
            </Stack>
          </Form>
        )}
        <div ref={end} />
      </Stack>
    </Page>
  );
}

/** Scrolls to the end of the conversation, at first and after each message that the user sends. */
function useEndInSight(written: number) {
  // Attached to an empty div after the reply form, so the end includes the form and not just the
  // last message.
  const end = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what was written
  useEffect(() => {
    // With "nearest" the page does not move if the end is already visible.
    end.current?.scrollIntoView({ block: 'nearest' });
  }, [written]);
  return end;
}
