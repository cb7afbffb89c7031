/*
 * Shows the history of a repair with filter chips, from two sources: the server's timeline, loaded
 * in pages, and one built from the data on this device. Until the server has given events, the
 * local ones are shown. After that, the local events that still wait to be sent are merged into
 * the server's. The number of local events already sent goes back into `useServerTimeline`, which
 * starts loading again when it changes.
 */
import { mdiChevronDown } from '@mdi/js';
import { useState } from 'react';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FilterChips } from '#core/ui/chips/filter-chips.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { caseDeletedPaymentsProvider, casePaymentsProvider } from '#features/payments/data/index.ts';
import { caseContactsProvider } from '../../../data/detail/case-contacts.ts';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import { caseNotesProvider } from '../../../data/detail/case-notes.ts';
import { casePendingMovesProvider } from '../../../data/detail/pending-moves.ts';
import { localKinds, localTimeline, withUnsent } from '../../../data/timeline/local-timeline.ts';
import { type TimelineKind, timelineKinds } from '../../../data/timeline/timeline-event.ts';
import { tabs } from '../texts.ts';
import { EventRow, timelineIcons } from './event-row.tsx';
import * as texts from './texts.ts';
import { useServerTimeline } from './use-server-timeline.ts';

type ServerTimeline = ReturnType<typeof useServerTimeline>;

/** The whole history of a repair from the server. Without a connection, it shows what this device knows. */
export function TimelineSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  // An empty set means no filter, so events of every kind are shown.
  const [kinds, setKinds] = useState<ReadonlySet<TimelineKind>>(new Set());
  const local = useLocalTimeline(detail);
  // Waiting events are left out, as the server cannot have them yet. When one of them is sent, the
  // count rises, say from 4 to 5, and the history is loaded anew with it.
  const known = local.filter(({ isWaiting }) => !isWaiting).length;
  const server = useServerTimeline(detail.summary, kinds, known);
  // True if the local list is all there is, for example offline or after a failed first load. It
  // is false while the server's events are on their way, so no banner appears then. A demo repair
  // is alone too, but gets no banner.
  const isAlone = !server.events && !server.isLoading;
  const events = server.events ? withUnsent(server.events, local) : local;
  // The request to the server carries `kinds`, but the local events come unfiltered, so the merged
  // list is filtered here.
  const shown = events.filter(({ kind }) => kinds.size === 0 || kinds.has(kind));
  // With the local list alone, only the kinds it can hold are offered. A kind that is already
  // chosen stays among the chips, or nobody could deselect it after the connection is lost.
  const choices = timelineKinds.all.filter(
    (kind) => !isAlone || localKinds.includes(kind) || kinds.has(kind),
  );
  return (
    <Section title={t(tabs.timeline)} testId="case-timeline">
      <Stack>
        <FilterChips<TimelineKind>
          options={choices.map((value) => ({
            value,
            label: t(timelineKinds.labels[value]),
            icon: timelineIcons[value],
          }))}
          selected={kinds}
          onChange={setKinds}
          label={t(texts.filterLabel)}
          testId="case-timeline-filters"
        />
        {isAlone && !detail.summary.demo && <OnlyLocal server={server} />}
        {shown.length === 0 &&
          (server.isLoading ? (
            <Skeleton variant="list" count={4} padding={0} testId="case-timeline-loading" />
          ) : (
            <Note size="m">{t(texts.noEvents)}</Note>
          ))}
        <div>
          {shown.map((event) => (
            <EventRow key={event.id} event={event} />
          ))}
        </div>
        {server.events && <More server={server} />}
      </Stack>
    </Section>
  );
}

/**
 * Gathers more than the short list of latest events does: notes as well, and payments for members
 * who may see them.
 */
function useLocalTimeline({ summary: { id, demo }, history }: CaseDetail) {
  const maySeeMoney = useWatch(currentPermissionsProvider).has('payments.view') && !demo;
  const moves = useWatch(casePendingMovesProvider(id)).data ?? [];
  const contacts = useWatch(caseContactsProvider(id)).data ?? [];
  const notes = useWatch(caseNotesProvider(id)).data ?? [];
  const payments = useWatch(casePaymentsProvider(id)).data ?? [];
  const deleted = useWatch(caseDeletedPaymentsProvider(id)).data ?? [];
  // Without the permission, or for a demo repair, the payments are left out of the call. The
  // watches above run in any case, because hooks must not be called conditionally.
  const money = maySeeMoney ? { payments, deleted } : {};
  return localTimeline({ history, moves, contacts, notes, ...money });
}

/**
 * Explains why the list holds local events only. With no error, or an expected one, the banner is
 * mere information. Any other error turns it into a warning that names the failure first. The
 * button to try again appears only while the server can be asked, as `isAvailable` tells.
 */
function OnlyLocal({ server: { error, isAvailable, retry: tryAgain } }: { server: ServerTimeline }) {
  const t = useText();
  // The server answers “not found” for a repair that it has not received yet. That is no failure.
  const isExpected =
    error === undefined || isOutOfReach(error) || (error instanceof ApiError && error.kind === 'notFound');
  return (
    <Banner
      tone={isExpected ? 'info' : 'warning'}
      message={isExpected ? t(texts.onlyLocal) : `${t(texts.notLoaded)} ${t(texts.onlyLocal)}`}
      {...(isAvailable && {
        action: { label: t(retry), onPress: tryAgain, testId: 'case-timeline-retry' },
      })}
      testId="case-timeline-local"
    />
  );
}

/**
 * Ends the server's list with a retry, a button for the next page, or nothing. It is drawn only
 * once there are events, so those already loaded stay on screen when a further page fails.
 */
function More({ server: { error, next, isLoading, ...server } }: { server: ServerTimeline }) {
  const t = useText();
  // The error comes before `next`, so a failed page offers a retry and not “Load more” beside it.
  if (error !== undefined) {
    return (
      <Banner
        tone="warning"
        message={t(texts.notLoaded)}
        action={{ label: t(retry), onPress: server.retry, testId: 'case-timeline-more-retry' }}
        testId="case-timeline-more-failed"
      />
    );
  }
  if (next === undefined) return null;
  return (
    <Row>
      <IntentButton
        label={t(texts.loadMore)}
        icon={mdiChevronDown}
        intent="neutral"
        variant="outline"
        size="m"
        loading={isLoading}
        onPress={server.loadMore}
        testId="case-timeline-more"
      />
    </Row>
  );
}
