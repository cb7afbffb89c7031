/*
 * Shows the first repairs of one of three lists, with chips to change the list and a button for
 * the rest. The chosen list is state of the section and selects the provider that FigureSection
 * watches. The chips are drawn inside that section and each watches the provider of its own list
 * for the count. A row explains itself by a reason that depends on the list it stands in.
 */
import { useState } from 'react';
import { caseStatuses } from '#core/codes/cases.ts';
import { daysLate as daysLateCount } from '#core/l10n/counts/days.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { type CaseSummary, caseDisplayReference, daysLate } from '#features/cases/data/index.ts';
import { callBackOn, casePath, useCallbackTime } from '#features/cases/index.ts';
import { repairSetProvider } from '../../data/dashboard/repair-sets.ts';
import { FigureSection } from './figure-section.tsx';
import { showRepairs } from './repairs-dialog.tsx';
import * as texts from './texts.ts';

const names = { toCall: texts.toCall, overdue: texts.overdue, uncollected: texts.uncollected };

type ToDo = keyof typeof names;

/**
 * Object.keys is typed as plain strings, so the cast restores the names. It holds because the
 * object is written out just above.
 */
const lists = Object.keys(names) as ToDo[];

/** All three lists are read at once, so that the page does not jump when another is chosen. */
const firstOf = (list: ToDo) => repairSetProvider({ set: { of: list }, limit: 5 });

export const toDoProviders = lists.map(firstOf);

/** Repairs that need attention: a customer to call, late work, or a device that was not collected. */
export function ToDoSection() {
  const t = useText();
  const container = useContainer();
  // Kept here and not beside the chips, because FigureSection removes its children when the new
  // list has no data yet, and the choice would be lost with them.
  const [chosen, choose] = useState<ToDo>('toCall');
  const set = { of: chosen };
  // At most five rows are read, but the count covers the whole set. With a count of 8 the button
  // appears and opens all of them; with a count of 5 the rows are complete and there is none.
  return (
    <FigureSection title={t(texts.toDo)} figure={firstOf(chosen)} testId="dashboard-to-do">
      {({ count, rows }) => (
        <Stack>
          <ChipGroup>
            {lists.map((list) => (
              <ToDoChip key={list} list={list} selected={list === chosen} onChoose={() => choose(list)} />
            ))}
          </ChipGroup>
          <div>
            {rows.map((repair) => (
              <WaitingRepair key={repair.id} repair={repair} list={chosen} />
            ))}
          </div>
          {count === 0 && <Note size="m">{t(texts.nothingToDo)}</Note>}
          {count > rows.length && (
            <IntentButton
              label={t(texts.showAll)}
              variant="transparent"
              size="m"
              onPress={() => showRepairs(container, set, t(names[chosen]))}
              testId="dashboard-todo-all"
            />
          )}
        </Stack>
      )}
    </FigureSection>
  );
}

function ToDoChip({ list, selected, onChoose }: { list: ToDo; selected: boolean; onChoose: () => void }) {
  const t = useText();
  const format = useFormats();
  // If this list is loading or failed without data, the chip shows an ellipsis. The error itself
  // appears only once the list is chosen, since the section watches just that one.
  const { data } = useWatch(firstOf(list));
  return (
    <Chip
      label={t(names[list])}
      count={data ? format.quantity(data.count) : '…'}
      selected={selected}
      onToggle={onChoose}
      testId={`dashboard-todo-list-${list}`}
    />
  );
}

/**
 * One component for each row, because the reason comes from a hook. Called in the loop of the
 * section, the number of hooks would change with the number of rows.
 */
function WaitingRepair({ repair, list }: { repair: CaseSummary; list: ToDo }) {
  const wayTo = useWayTo();
  return (
    <SectionRow
      label={joinFacts([caseDisplayReference(repair), repair.customerName])}
      detail={useReason(repair, list)}
      onPress={wayTo(casePath(repair.id))}
      testId={`dashboard-todo-${repair.id}`}
    />
  );
}

/** Why the repair is on the list, or whom to call about what. */
function useReason(repair: CaseSummary, list: ToDo): string {
  const t = useText();
  const format = useFormats();
  const now = useWatch(nowProvider);
  const callbackAt = useCallbackTime(repair);
  const { readyAt, status, customerPhone } = repair;
  // Can be undefined, and then even a repair on the overdue list falls through to the general
  // reason below.
  const late = daysLate(repair, now);
  if (list === 'overdue' && late !== undefined) return t(daysLateCount, { count: late });
  if (list === 'uncollected' && readyAt !== null) {
    return t(texts.readySince, { date: isolate(format.date(readyAt)) });
  }
  // The general reason is the time to call back or, without one, the status of the repair,
  // followed by the phone number if there is one. On the list of customers to call, a repair with
  // both reads as the time and then the number.
  const callback = callbackAt !== undefined && t(callBackOn, { date: format.dateTime(callbackAt) });
  const phone = customerPhone && format.phone(customerPhone);
  return joinFacts([callback || t(caseStatuses.labels[status]), phone]);
}
