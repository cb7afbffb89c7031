import { caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/index.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { type Workload, workloadProvider } from '../../data/dashboard/workload.ts';
import { FigureSection } from './figure-section.tsx';
import { showRepairs } from './repairs-dialog.tsx';
import * as texts from './texts.ts';
import styles from './workload-section.module.css';

/** Who has how much to do, all bars to the same scale. */
export function WorkloadSection() {
  const t = useText();
  return (
    <FigureSection title={t(texts.workload)} figure={workloadProvider} testId="dashboard-workload">
      {(workloads) =>
        workloads.length === 0 ? (
          <Note size="m">{t(texts.noWork)}</Note>
        ) : (
          <div>
            {workloads.map((workload) => (
              <Bar
                key={workload.technicianId}
                workload={workload}
                most={Math.max(...workloads.map(({ total }) => total))}
              />
            ))}
          </div>
        )
      }
    </FigureSection>
  );
}

function Bar({ workload, most }: { workload: Workload; most: number }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const { technicianId, total, byStatus } = workload;
  const name = workload.name ?? t(texts.unassigned);
  return (
    <button
      type="button"
      className={styles.row}
      onClick={() => showRepairs(container, { of: 'inWork', technicianId }, name)}
      data-testid={`dashboard-workload-${technicianId ?? 'none'}`}
    >
      <span className={styles.name}>{name}</span>
      <span className={styles.bar}>
        {byStatus.map(
          ({ status, count }) =>
            count > 0 && (
              <span
                key={status}
                className={`${styles.piece} ${styles[status]}`}
                style={{ inlineSize: `${(100 * count) / most}%` }}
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
