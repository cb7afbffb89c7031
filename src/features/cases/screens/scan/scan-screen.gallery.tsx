/*
 * Shows the scan page in its typical states: idle, with a camera, with results, while searching
 * and with nothing found. The samples override the providers for the camera and the matches, so
 * the lists come from fixed answers and not from a real search.
 */
import { nothing } from '#core/db/portion.ts';
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { cameraScanEnabledProvider } from '#core/ui/scan/camera-scan-enabled.ts';
import { customerMatchesProvider } from '#features/customers/data/index.ts';
import { caseMatchesProvider } from '../../data/lookup/find-cases.ts';
import { someCases } from '../../testing/some-cases.ts';
import { ScanScreen } from './scan-screen.tsx';

const found = { status: 'data', data: { rows: someCases(4, Date.now()), count: 4 } };
/**
 * The second customer covers a name written from right to left and a missing phone number, which
 * leaves the row without details.
 */
const customers = [
  { id: '1', name: 'Amel Benali', primaryPhone: '+213555123456' },
  { id: '2', name: 'محمد بن علي', primaryPhone: null },
];

export function Scan() {
  // With an empty text no results appear, even though repairs are supplied, because SearchResults
  // needs at least two characters.
  const samples = [
    ['ready', '', { hasCamera: false, repairs: found }],
    ['with a camera', '', { hasCamera: true, repairs: found }],
    ['found', 'ben', { hasCamera: false, repairs: found }],
    ['searching', 'ben', { hasCamera: false, repairs: { status: 'loading' } }],
    ['nothing found', 'zzz', { hasCamera: false, repairs: { status: 'data', data: nothing } }],
  ] as const;
  // The name 'found' also decides the height and the customers, so renaming that sample changes
  // what it shows. Its count of 60 with two rows stands for a list that has more to load.
  return samples.map(([name, text, { hasCamera, repairs }]) => (
    <Sample key={name} name={name} wide>
      <Screen height={name === 'found' ? 760 : 420}>
        <SampleApp
          overrides={[
            override(cameraScanEnabledProvider, () => hasCamera),
            override(caseMatchesProvider, () => repairs),
            override(customerMatchesProvider, () => ({
              status: 'data',
              data: name === 'found' ? { rows: customers, count: 60 } : nothing,
            })),
          ]}
        >
          <ScanScreen text={text} />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
