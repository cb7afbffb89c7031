import { useState } from 'react';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { repairsSelected } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { apply, close as closeLabel } from '#core/l10n/messages.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import { caseMovesProvider } from '../../../data/workflow/case-moves.ts';
import { type MoveOutcome, moveSeveral, targetsOfSeveral } from '../../../data/workflow/move-several.ts';
import { changeStatus } from '../../../texts.ts';
import * as texts from './texts.ts';

/** Gives several repairs the same status. Resolves to true if at least one of them moved. */
export async function openMoveSeveral(
  container: Container,
  repairs: readonly CaseSummary[],
): Promise<boolean> {
  return (await showModal<boolean>(container, <MoveSeveral repairs={repairs} />)) === true;
}

function MoveSeveral({ repairs }: { repairs: readonly CaseSummary[] }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const moves = useWatch(caseMovesProvider);
  const targets = targetsOfSeveral(repairs).filter((target) =>
    repairs.some(({ status }) => moves.allows(status, target)),
  );
  const [to, setTo] = useState(targets[0]);
  const [outcomes, setOutcomes] = useState<ReadonlyMap<string, MoveOutcome>>(new Map());
  const moving = useAction((target: CaseStatus) =>
    moveSeveral(container.read(syncWriterProvider), {
      repairs,
      to: target,
      moved: (id, outcome) => setOutcomes((known) => new Map(known).set(id, outcome)),
    }),
  );
  const isDone = outcomes.size === repairs.length;
  const leave = () => close([...outcomes.values()].includes('ok'));
  return (
    <ModalScaffold
      title={t(changeStatus)}
      busy={moving.busy}
      staysWhile={moving.isRunning}
      onClose={leave}
      cancelLabel={t(closeLabel)}
      {...(isDone || !to
        ? { primaryLabel: t(closeLabel), onPrimary: leave, showCancel: false }
        : { primaryLabel: t(apply), onPrimary: () => moving.run(to) })}
      testIds={{
        primary: isDone || !to ? 'bulk-status-close' : 'bulk-status-apply',
        cancel: 'bulk-status-close',
      }}
    >
      <Stack gap={4} testId="bulk-status">
        <Note size="m">{t(repairsSelected, { count: repairs.length })}</Note>
        {!to && (
          <Note size="m" testId="bulk-status-none">
            {t(texts.noneMoves)}
          </Note>
        )}
        {to && !isDone && (
          <RadioGroup
            label={t(texts.newStatus)}
            value={to}
            onChange={setTo}
            options={targets.map((status) => ({
              value: status,
              label: t(caseStatuses.labels[status]),
              testId: `bulk-status-target-${status}`,
            }))}
            disabled={moving.busy}
          />
        )}
        {moving.busy && (
          <ProgressBar
            label={t(texts.updating, { done: outcomes.size, total: repairs.length })}
            value={outcomes.size / repairs.length}
          />
        )}
        {isDone && <Outcomes repairs={repairs} outcomes={outcomes} />}
      </Stack>
    </ModalScaffold>
  );
}

interface OutcomesProps {
  repairs: readonly CaseSummary[];
  outcomes: ReadonlyMap<string, MoveOutcome>;
}

function Outcomes({ repairs, outcomes }: OutcomesProps) {
  const t = useText();
  const errorText = useErrorText();
  const wordsOf = (outcome: MoveOutcome, status: CaseStatus) =>
    typeof outcome === 'string'
      ? t(texts.outcomes[outcome], { status: caseStatuses.labels[status] })
      : errorText(outcome.error, texts.failed);
  const ok = [...outcomes.values()].filter((outcome) => outcome === 'ok').length;
  return (
    <div>
      <Note size="m" testId="bulk-status-summary">
        {t(texts.summary, { ok, refused: outcomes.size - ok })}
      </Note>
      {repairs.map((repair) => (
        <SectionRow
          key={repair.id}
          label={<bdi dir="ltr">{caseDisplayReference(repair)}</bdi>}
          detail={wordsOf(outcomes.get(repair.id)!, repair.status)}
          testId={`bulk-status-result-${repair.id}`}
        />
      ))}
    </div>
  );
}
