/*
 * Shows the success screen for one sample repair, without a database.
 */
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { receivedCaseProvider } from '../../data/intake/received-case.ts';
import { someCases } from '../../testing/some-cases.ts';
import { IntakeSuccessScreen } from './intake-success-screen.tsx';

export function Saved() {
  // The override ignores the id it is asked for, so the caseId given below need not match this
  // repair.
  const [repair] = someCases(1, Date.now());
  return (
    <Sample name="saved" wide>
      <Screen height={560}>
        <SampleApp overrides={[override(receivedCaseProvider, () => ({ status: 'data', data: repair }))]}>
          <IntakeSuccessScreen caseId="case" />
        </SampleApp>
      </Screen>
    </Sample>
  );
}
