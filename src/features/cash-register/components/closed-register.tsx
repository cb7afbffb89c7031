import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useUnsavedWork } from '#core/navigation/unsaved-work.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Stack } from '#core/ui/layout/stack.tsx';
import {
  type CashSession,
  openCashSessionsProvider,
  pastCashSessionsProvider,
} from '../data/sessions/cash-sessions.ts';
import { isRegisterClosedProvider } from '../data/sessions/is-register-closed.ts';
import { lateCashProvider } from '../data/sessions/late-cash.ts';
import { needsOpenSession, openRegisterFirst } from '../data/sessions/open-cash-session.ts';
import { openingFloat, openTheRegister } from '../texts.ts';
import styles from './closed-register.module.css';
import { LateCash } from './late-cash.tsx';
import { useOpening } from './use-opening.ts';

const inNoReport = text(
  'Aucune caisse ouverte : ces espèces ne figureront dans aucun rapport Z.',
  'No register is open: this cash will be in no Z report.',
  'لا يوجد صندوق مفتوح: لن يظهر هذا النقد في أي تقرير Z.',
);

/**
 * For forms that take or give cash: warns if no cash session is open, and opens one on the spot.
 *
 *     {method === 'cash' && <ClosedRegister />}
 */
export function ClosedRegister() {
  return useWatch(isRegisterClosedProvider) ? <NothingOpen /> : null;
}

/** What it says depends on this. A dialog reads it before it opens, or the fields below would move under the finger. */
ClosedRegister.reads = () => [openCashSessionsProvider, pastCashSessionsProvider(1), lateCashProvider];

function NothingOpen() {
  const t = useText();
  const mayOpen = useWatch(currentPermissionsProvider).has('cash.manage');
  const message = useWatch(needsOpenSession) ? openRegisterFirst : inNoReport;
  return (
    <Stack testId="register-closed">
      <Banner tone="warning" message={t(message)} />
      {mayOpen && <OpenNow />}
    </Stack>
  );
}

/** Suggests what was counted when the register was last closed, as that is in the drawer. */
function OpenNow() {
  const { status, data } = useWatch(pastCashSessionsProvider(1));
  // Whoever is quicker would open the register without any.
  return status !== 'loading' && <Opening last={data?.rows[0]} />;
}

function Opening({ last }: { last: CashSession | undefined }) {
  const t = useText();
  const form = useOpening(useSuggested(last));
  useUnsavedWork(form.dirty && { ask: async () => true, interrupt: form.interrupt });
  return (
    <>
      <LateCash />
      <div className={styles.opening}>
        <AmountField
          {...form.field('openingFloat')}
          label={t(openingFloat)}
          onEnter={() => form.dirty && form.submit()}
          testId="register-float"
        />
        <IntentButton
          label={t(openTheRegister)}
          variant="outline"
          loading={form.busy}
          onPress={form.submit}
          testId="register-open"
        />
      </div>
      <FormMessage form={form} testId="register-open-error" />
    </>
  );
}
