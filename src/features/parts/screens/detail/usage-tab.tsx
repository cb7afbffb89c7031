/*
 * Lists the repairs linked to a part, as table columns or as cards, through the shared
 * HistoryList. HistoryList gets a function from a limit to a provider, and both layouts draw on
 * the same PartUsage rows. Opening a repair depends on whether the user may open the list of
 * active cases.
 */
import { mdiWrenchOutline } from '@mdi/js';
import { caseStatuses } from '#core/codes/cases.ts';
import { type CasePartState, casePartStates } from '#core/codes/parts.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { activeCasesPath, CaseStatusBadge, casePath } from '#features/cases/index.ts';
import { type PartUsage, partUsageProvider } from '../../data/history/part-usage.ts';
import { CaseLink } from './case-link.tsx';
import { HistoryList } from './history-list.tsx';
import * as texts from './texts.ts';

/** The repairs for which a part was used or is planned. */
export function UsageTab({ partId }: { partId: string }) {
  const navigator = useNavigator();
  // The watched value is itself a function that takes a path. When it refuses, onOpen is undefined
  // and the rows get no open action, rather than one that leads to a page the user may not see.
  const seesRepairs = useWatch(mayOpenProvider)(activeCasesPath);
  return (
    <HistoryList
      name="part-usage"
      title={texts.repairs}
      first={200}
      rows={(limit) => partUsageProvider({ partId, limit })}
      columns={columns}
      card={(usage) => <UsageCard usage={usage} />}
      onOpen={seesRepairs ? ({ caseId }) => void navigator.push(casePath(caseId)) : undefined}
      icon={mdiWrenchOutline}
      empty={texts.noUsage}
      failed={texts.usageFailed}
    />
  );
}

/**
 * Declared below UsageTab, which works because the component reads it only when it renders, after
 * the module has been evaluated.
 */
const columns: readonly Column<PartUsage>[] = [
  {
    key: 'case',
    title: texts.columns.repair,
    value: ({ caseId, caseReference }) => <CaseLink id={caseId} reference={caseReference} />,
    minWidth: 120,
  },
  { key: 'customer', title: texts.columns.customer, value: ({ customerName }) => customerName, share: 2 },
  {
    key: 'status',
    title: texts.columns.status,
    value: ({ caseStatus }) => <Status status={caseStatus} />,
    minWidth: 152,
    desktopOnly: true,
  },
  {
    key: 'qty',
    title: texts.columns.qty,
    value: ({ qty }) => <Formatted as="quantity" value={qty} />,
    align: 'end',
    width: 72,
  },
  { key: 'state', title: texts.columns.state, value: ({ state }) => <State state={state} /> },
  {
    key: 'date',
    title: texts.columns.date,
    value: ({ at }) => <Formatted as="date" value={at} />,
    width: 112,
  },
];

/** An unknown status of a later version is shown as it is stored. */
function Status({ status }: { status: string }) {
  // The check has to come first, since the badge is meant for known codes only. The fallback
  // returns the bare string, which React renders as text.
  return caseStatuses.has(status) ? <CaseStatusBadge status={status} /> : status;
}

/**
 * The label is looked up directly by code, without a fallback, so the state has to be one of the
 * CasePartState codes.
 */
function State({ state }: { state: CasePartState }) {
  return useText()(casePartStates.labels[state]);
}

function UsageCard({ usage }: { usage: PartUsage }) {
  const t = useText();
  const format = useFormats();
  // Joined into one line in this order: customer, quantity, state, date. A quantity of 2 is
  // written '× 2', because a card has no column title to say what the number means.
  const facts = [
    usage.customerName,
    `× ${format.quantity(usage.qty)}`,
    t(casePartStates.labels[usage.state]),
    format.date(usage.at),
  ];
  // The status keeps a place of its own at the end of the card, so it is left out of the facts.
  return (
    <ListCard
      title={isolate(usage.caseReference)}
      details={joinFacts(facts)}
      end={<Status status={usage.caseStatus} />}
      testId={`part-usage-card.${usage.id}`}
    />
  );
}
