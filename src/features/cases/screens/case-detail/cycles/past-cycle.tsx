/*
 * Puts together the read-only view of one past cycle: a banner, its devices, its payments and its
 * history. The detail and the payments cover the whole repair, so each part narrows them down to
 * the cycle in its own way. Devices are matched by the cycle's number, history entries by its id,
 * and payments through `paymentsInCycle`.
 */
import { mdiLockOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { casePaymentsProvider } from '#features/payments/data/index.ts';
import { openPayment, PaymentRow } from '#features/payments/index.ts';
import { type CaseCycle, paymentsInCycle } from '../../../data/detail/case-cycles.ts';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import { localTimeline } from '../../../data/timeline/local-timeline.ts';
import { DevicesOverview } from '../devices/devices-overview.tsx';
import { tabs } from '../texts.ts';
import { EventRow } from '../timeline/event-row.tsx';
import { noEvents } from '../timeline/texts.ts';
import { readOnly } from './texts.ts';

interface PastCycleProps {
  detail: CaseDetail;
  cycle: CaseCycle;
  /**
   * Only the payments need these: `paymentsInCycle` takes the other cycles along with the chosen
   * one.
   */
  cycles: readonly CaseCycle[];
}

/** A cycle that is over, to read only. */
export function PastCycle({ detail, cycle, cycles }: PastCycleProps) {
  const t = useText();
  const { number } = cycle;
  return (
    <>
      <Banner
        tone="neutral"
        icon={mdiLockOutline}
        message={t(readOnly, { number })}
        testId="case-cycle-read-only"
      />
      <DevicesOverview
        caseId={detail.summary.id}
        devices={detail.devices.filter((device) => device.cycle === number)}
      />
      <Payments detail={detail} cycle={cycle} cycles={cycles} />
      <Moves detail={detail} cycle={cycle} />
    </>
  );
}

function Payments({ detail: { summary }, cycle, cycles }: PastCycleProps) {
  const t = useText();
  const container = useContainer();
  // Payments need their own permission and are not shown for a demo repair.
  const maySee = useWatch(currentPermissionsProvider).has('payments.view') && !summary.demo;
  // An empty list stands in until the payments have been read, so the section stays away instead
  // of claiming that there are none. The hooks run before the early return below, as React needs
  // them in the same order on each render.
  const payments = paymentsInCycle(useWatch(casePaymentsProvider(summary.id)).data ?? [], cycle, cycles);
  if (!maySee || payments.length === 0) return null;
  return (
    <Section title={t(tabs.payments)} testId="case-cycle-payments">
      {payments.map((payment) => (
        <PaymentRow key={payment.id} payment={payment} onPress={() => openPayment(container, payment.id)} />
      ))}
    </Section>
  );
}

function Moves({ detail, cycle }: Omit<PastCycleProps, 'cycles'>) {
  const t = useText();
  // Entries carry the id of their cycle, unlike devices, which carry its number.
  const history = detail.history.filter(({ caseCycleId }) => caseCycleId === cycle.id);
  // The timeline is built from history alone. With `moves` and `contacts` passed as empty lists,
  // neither adds events to this view.
  const events = localTimeline({ history, moves: [], contacts: [] });
  return (
    <Section title={t(tabs.timeline)} empty={events.length === 0 && t(noEvents)} testId="case-cycle-history">
      {events.map((event) => (
        <EventRow key={event.id} event={event} />
      ))}
    </Section>
  );
}
