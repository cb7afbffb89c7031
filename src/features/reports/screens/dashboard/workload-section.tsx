/*
 * Draws one button per technician, holding a stacked bar of open repairs split by status, with a
 * legend above. WorkloadSection hands FigureSection a provider and a function that turns its data
 * into content. That function finds the largest total and passes it to each Bar as the common
 * scale. The legend and the bars take their colours from one map and both leave out statuses with
 * a count of zero, so they agree. Pressing a row opens the dialog with the repairs behind it.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import type { Translate } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Legend } from '#core/ui/charts/legend.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { type Workload, workloadProvider } from '../../data/dashboard/workload.ts';
import { FigureSection } from './figure-section.tsx';
import { showRepairs } from './repairs-dialog.tsx';
import * as texts from './texts.ts';
import styles from './workload-section.module.css';

/**
 * Derived from the data type, so a status added there makes the colour map below fail to compile
 * until it has an entry.
 */
type StatusInWork = Workload['byStatus'][number]['status'];

/**
 * The order of the keys is also the order of the legend, because legendOf walks through them.
 */
const colors: Record<StatusInWork, string> = {
  quote_accepted: 'var(--status-accepted-accent)',
  waiting_parts: 'var(--status-waiting-parts-accent)',
  in_progress: 'var(--status-in-progress-accent)',
};

/** The open work of each technician. All bars have the same scale. */
export function WorkloadSection() {
  const t = useText();
  // An empty list has to be caught before the bars are built: the scale is a Math.max over the
  // totals, which is -Infinity for no values.
  return (
    <FigureSection title={t(texts.workload)} figure={workloadProvider} testId="dashboard-workload">
      {(workloads) =>
        workloads.length === 0 ? (
          <Note size="m">{t(texts.noWork)}</Note>
        ) : (
          <Stack gap={2}>
            <Legend entries={legendOf(workloads, t)} />
            <div>
              {workloads.map((workload) => (
                <Bar
                  key={workload.technicianId}
                  workload={workload}
                  most={Math.max(...workloads.map(({ total }) => total))}
                />
              ))}
            </div>
          </Stack>
        )
      }
    </FigureSection>
  );
}

/** The statuses that occur in at least one bar. */
function legendOf(workloads: readonly Workload[], t: Translate) {
  // Object.keys is typed as plain strings, hence the cast. It holds because the map has exactly
  // the statuses as keys.
  return (Object.keys(colors) as StatusInWork[])
    .filter((status) =>
      workloads.some(({ byStatus }) => byStatus.some((of) => of.status === status && of.count > 0)),
    )
    .map((status) => ({ name: t(caseStatuses.labels[status]), color: colors[status] }));
}

/**
 * Each piece takes 100 * count / most percent of the track. With a busiest total of 8, a
 * technician with counts 1 and 3 gets pieces of 12.5% and 37.5%, so half of the track is filled.
 */
function Bar({ workload, most }: { workload: Workload; most: number }) {
  const t = useText();
  const format = useFormats();
  // Taken during render because the click handler below cannot call hooks, and showRepairs needs
  // the container.
  const container = useContainer();
  const { technicianId, total, byStatus } = workload;
  // Work without a technician name is shown as unassigned. The same text is passed on to the
  // dialog.
  const name = workload.name ?? t(texts.unassigned);
  return (
    <button
      type="button"
      className={styles.row}
      onClick={() => showRepairs(container, { of: 'inWork', technicianId }, name)}
      data-testid={`dashboard-workload-${technicianId ?? 'none'}`}
    >
      <UserText>{name}</UserText>
      <span className={styles.bar}>
        {byStatus.map(
          ({ status, count }) =>
            count > 0 && (
              <span
                key={status}
                className={styles.piece}
                style={{ inlineSize: `${(100 * count) / most}%`, background: colors[status] }}
                data-tooltip={t(labelled, {
                  label: t(caseStatuses.labels[status]),
                  value: format.quantity(count),
                })}
              />
            ),
        )}
      </span>
      <span className={styles.total}>{format.quantity(total)}</span>
    </button>
  );
}
