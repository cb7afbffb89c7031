/*
 * Shows the SMS gateway in the settings: a switch for members who may manage them, and the use of
 * the monthly quota. `Content` watches the provider and deals with errors, loading and shops that
 * are not eligible, so the parts below it only receive an eligible gateway. The switch calls
 * `switchSmsGateway`, which refreshes that same provider, and the new state comes back to the
 * screen from there.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { ProgressBar } from '#core/ui/feedback/progress-bar.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { SettingsPage } from '#features/settings/index.ts';
import { type SmsGateway, smsGatewayProvider, switchSmsGateway } from '../../data/sms-gateway.ts';
import * as texts from './texts.ts';

/** Whether the service sends the shop's SMS, and how many are left this month. */
export function SmsGatewayScreen() {
  return (
    <SettingsPage section="sms">
      <Content />
    </SettingsPage>
  );
}

function Content() {
  const t = useText();
  const container = useContainer();
  const gateway = useWatch(smsGatewayProvider);
  // Checked before the data, because a failed load may have none and would otherwise look as if it
  // were still loading.
  if (gateway.status === 'error') {
    return (
      <LoadErrorView
        title={t(texts.noServer)}
        onRetry={() => container.refresh(smsGatewayProvider)}
        retryTestId="gateway-sms-retry"
        testId="gateway-sms-error"
      />
    );
  }
  if (!gateway.data) return <Skeleton variant="detail" count={1} padding={0} testId="gateway-sms-loading" />;
  if (!gateway.data.isEligible) {
    return (
      <Note size="m" testId="gateway-sms-unavailable">
        {t(texts.unavailable)}
      </Note>
    );
  }
  return <GatewaySection gateway={gateway.data} />;
}

function GatewaySection({ gateway }: { gateway: SmsGateway }) {
  const t = useText();
  const container = useContainer();
  // Members without this permission still see the state and the usage, but the switch is disabled
  // and a note says why.
  const mayManage = useWatch(currentPermissionsProvider).has('settings.manage');
  // The chosen value is not kept here. The switch follows `gateway.isOn`, so it shows what the
  // provider last delivered, and it is disabled while a change is being saved, so that a second
  // one cannot overlap.
  const saving = useAction((on: boolean) => switchSmsGateway(container, on), undefined, { showsError: true });
  return (
    <Section testId="gateway-sms-card">
      <Stack>
        <Note size="m">{t(texts.explanation)}</Note>
        <Switch
          label={t(texts.sendThroughUs)}
          checked={gateway.isOn}
          onChange={saving.run}
          disabled={!mayManage || saving.busy}
          testId="gateway-sms-switch"
        />
        {!mayManage && <Note testId="gateway-sms-manage-only">{t(texts.manageOnly)}</Note>}
        {saving.error !== undefined && (
          <Note tone="danger" testId="gateway-sms-save-error">
            {t(texts.notSaved)}
          </Note>
        )}
        <Usage gateway={gateway} />
      </Stack>
    </Section>
  );
}

/**
 * If there is a quota but `remaining` is missing, it counts as 0, and the note about the used-up
 * quota appears while the gateway is on. Without a quota the default has no effect.
 */
function Usage({ gateway: { isOn, used, quota, remaining = 0 } }: { gateway: SmsGateway }) {
  const t = useText();
  const usage =
    quota === undefined ? t(texts.usedUnlimited, { used }) : t(texts.usedOfQuota, { used, quota });
  // A quota of 0 gets no bar, which also avoids dividing by zero, but it can still show the note
  // below. The bar stays between 0 and 1: 120 of 100 would give 1.2 and is drawn as full.
  return (
    <>
      {quota !== undefined && quota > 0 && (
        <ProgressBar label={usage} value={Math.min(1, Math.max(0, used / quota))} />
      )}
      <strong data-testid="gateway-sms-usage">{usage}</strong>
      <Note>{t(texts.resets)}</Note>
      {isOn && quota !== undefined && remaining < 1 && (
        <Note tone="danger" testId="gateway-sms-exhausted">
          {t(texts.exhausted)}
        </Note>
      )}
    </>
  );
}
