/*
 * Shows a panel of functional checks for each device, with the results from the intake for
 * comparison. What is entered goes into the hand-over form under the device's id, and the intake's
 * results are only read.
 */
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { DeviceTitle } from '../../../components/device-title.tsx';
import { FunctionalChecksPanel } from '../../../components/functional-checks/functional-checks-panel.tsx';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { checksToShow, enabledFunctionalChecks } from '../../../data/device/checks-to-show.ts';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import * as texts from './texts.ts';

interface HandOverChecksProps {
  devices: readonly CaseDevice[];
  form: HandOverFormFields;
}

/**
 * The functional checks of each device at the hand-over, beside those at the intake. Hidden if the shop makes none.
 */
export function HandOverChecks({ devices, form }: HandOverChecksProps) {
  const t = useText();
  const enabled = enabledFunctionalChecks(useWatch(tenantSettingsProvider));
  // Depends on the shop's settings alone: with no check enabled, even results made at the intake
  // are not shown here.
  if (enabled.length === 0) return null;
  const { checks } = form.values;
  return (
    <Section title={t(texts.checks)}>
      <Stack gap={4}>
        <Note>{t(texts.checksHint)}</Note>
        {devices.map((device) => {
          // A device without intake checks gets an empty record, so that the panel has something
          // to compare with.
          const { id, itemIndex, checksIntake = {} } = device;
          // Nothing has been entered for this device until its first change. Checks made now are
          // spread over those of the intake, so a check found in both counts with its new result
          // when `checksToShow` chooses. A change replaces the record of this device and copies
          // the others, so entering something for a second device keeps the first one's results.
          const made = checks[id] ?? {};
          return (
            <Stack key={id}>
              <DeviceTitle device={device} />
              <FunctionalChecksPanel
                keyPrefix={`handover-checks-${itemIndex}`}
                checks={checksToShow(enabled, { ...checksIntake, ...made })}
                values={made}
                onChange={(values) => form.change({ checks: { ...checks, [id]: values } })}
                intakeValues={checksIntake}
              />
            </Stack>
          );
        })}
      </Stack>
    </Section>
  );
}
