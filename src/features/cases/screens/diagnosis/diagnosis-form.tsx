import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { caseStatuses } from '#core/codes/cases.ts';
import { sameValue } from '#core/data/same-value.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { type Problems, useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { useLeaveGuard } from '#core/ui/form/use-leave-guard.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { caseDisplayReference } from '../../data/case-summary.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { laborPriceLinesProvider } from '../../data/labor-prices.ts';
import { saveDiagnosis } from '../../data/workflow/save-diagnosis.ts';
import { moveFailed } from '../moves/texts.ts';
import {
  checkDiagnosis,
  type DeviceDiagnosis,
  devicesToDiagnose,
  diagnosisEntry,
  diagnosisOf,
} from './device-diagnosis.ts';
import { DeviceDiagnosisFields } from './device-diagnosis-fields.tsx';
import styles from './diagnosis-form.module.css';
import { suggestLaborPrices } from './labor-suggestions.ts';
import * as texts from './texts.ts';

type Diagnoses = Readonly<Record<string, DeviceDiagnosis>>;

/** What was found on each device of a repair, and what its repair would cost. */
export function DiagnosisForm({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const content = useRef<HTMLDivElement>(null);
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  const prices = useWatch(laborPriceLinesProvider).data ?? [];
  const [devices] = useState(() => devicesToDiagnose(detail));
  const [before] = useState<Diagnoses>(() =>
    Object.fromEntries(devices.map((device) => [device.id, diagnosisOf(device)])),
  );
  const form = useCheckedForm(before, { check, submit });
  const leave = useLeaveGuard(!sameValue(form.values, before), close);
  const reference = caseDisplayReference(detail.summary);

  function problemsOf(typed: DeviceDiagnosis) {
    return checkDiagnosis(typed, maySetPrice);
  }

  /** Each device tells its own problems. */
  function check(diagnoses: Diagnoses): Problems<Diagnoses> {
    return Object.fromEntries(
      Object.entries(diagnoses).flatMap(([id, typed]) =>
        Object.values(problemsOf(typed)).some(Boolean) ? [[id, true]] : [],
      ),
    );
  }

  async function submit(diagnoses: Diagnoses) {
    const isInspected = await saveDiagnosis(container.read(syncWriterProvider), {
      caseId: detail.summary.id,
      entries: devices.map(({ id }) => diagnosisEntry(id, diagnoses[id]!)),
      canSetPrice: maySetPrice,
      now: container.read(clockProvider)(),
    });
    close(true);
    const status = t(caseStatuses.labels.inspected);
    showSnack(container, isInspected ? t(texts.nowInspected, { reference, status }) : t(texts.saved));
  }

  function saveOrShowProblem() {
    flushSync(form.submit);
    content.current?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus();
  }

  const total = Object.values(form.values).reduce(
    (sum, { notRepairable, proposedPrice }) =>
      notRepairable || typeof proposedPrice !== 'number' ? sum : sum + proposedPrice,
    0,
  );
  return (
    <ModalScaffold
      title={t(texts.title, { reference: isolate(reference) })}
      primaryLabel={t(save)}
      onPrimary={saveOrShowProblem}
      busy={form.busy}
      onClose={leave}
      testIds={{ primary: 'diag-save' }}
    >
      <div ref={content} className={styles.form}>
        {form.failure !== undefined && <Banner tone="danger" message={t(moveFailed)} />}
        {devices.map((device) => {
          const typed = form.values[device.id]!;
          return (
            <DeviceDiagnosisFields
              key={device.id}
              device={device}
              typed={typed}
              onChange={(change) => form.set(device.id, { ...typed, ...change })}
              problems={form.isChecked ? problemsOf(typed) : {}}
              maySetPrice={maySetPrice}
              suggestions={maySetPrice ? suggestLaborPrices(device, prices) : []}
            />
          );
        })}
        {maySetPrice && (
          <div className={styles.total}>
            <LabelValueRow
              label={t(texts.quoteTotal)}
              value={<MoneyText amount={total} />}
              testId="diag-total"
            />
          </div>
        )}
      </div>
    </ModalScaffold>
  );
}
