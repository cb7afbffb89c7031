import { useState } from 'react';
import { functionalChecks } from '#core/codes/devices.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import type { FunctionalChecks } from '../../data/device/functional-checks.ts';
import { FunctionalChecksPanel } from './functional-checks-panel.tsx';
import { FunctionalChecksSummary } from './functional-checks-summary.tsx';

const before: FunctionalChecks = { touch: 'ok', display: 'fail', battery: 'not_tested' };

export function Checks() {
  const [atIntake, setAtIntake] = useState<FunctionalChecks>({ ...before, wifi: 'ok' });
  const [atHandover, setAtHandover] = useState<FunctionalChecks>({ touch: 'fail', display: 'ok' });
  return (
    <>
      <Sample name="when a device comes in" wide>
        <FunctionalChecksPanel
          keyPrefix="intake"
          checks={functionalChecks.all}
          values={atIntake}
          onChange={setAtIntake}
        />
      </Sample>
      <Sample name="when it leaves" wide>
        <FunctionalChecksPanel
          keyPrefix="handover"
          checks={['touch', 'display', 'battery']}
          values={atHandover}
          onChange={setAtHandover}
          intakeValues={before}
        />
      </Sample>
      <Sample name="summary" wide>
        <FunctionalChecksSummary intakeValues={before} handoverValues={atHandover} />
      </Sample>
    </>
  );
}
