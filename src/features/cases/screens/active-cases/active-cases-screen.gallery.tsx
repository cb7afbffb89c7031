/*
 * Shows the screen of active repairs with made-up data: as a table, as a board, as a board by
 * technician, and empty. Each sample gets its own overrides for the providers that the screen
 * reads, so the real lists and settings are not used.
 */
import { permissions } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { activeCaseLayoutProvider, activeCaseSwimlaneProvider } from '../../data/lists/active-case-view.ts';
import { activeCases, uncollectedCaseCountProvider } from '../../data/lists/active-cases.ts';
import { someCases } from '../../testing/some-cases.ts';
import { ActiveCasesScreen } from './active-cases-screen.tsx';

function cases(count: number, layout: 'list' | 'board', divide: 'none' | 'technician' = 'none') {
  // The same repairs feed the rows and the counts, so the two agree except for what is left out
  // below.
  const all = someCases(count, Date.now());
  // On the board, some repairs are not loaded yet.
  const data = layout === 'board' ? all.filter((_, index) => index % 5 > 0) : all;
  // Made from all repairs, including those not loaded. Of 60, every fifth is missing from the
  // rows, so the columns count 60 but show 48 cards.
  const board = all.map((repair) => ({ ...repair, count: 1 }));
  return [
    override(activeCases.rows, () => ({ status: 'data', data })),
    override(activeCases.totals, () => ({ status: 'data', data: { count, board } })),
    override(uncollectedCaseCountProvider, () => ({ status: 'data', data: 3 })),
    override(activeCaseLayoutProvider, () => layout),
    override(activeCaseSwimlaneProvider, () => divide),
    override(currentPermissionsProvider, () => new Set(permissions)),
  ];
}

export function ActiveCases() {
  // The first entry is the name and React key of a sample, so it must differ from the others.
  const samples = [
    ['table', cases(300, 'list')],
    ['board', cases(60, 'board')],
    ['board by technician', cases(60, 'board', 'technician')],
    ['empty', cases(0, 'list')],
  ] as const;
  return samples.map(([name, overrides]) => (
    <Sample key={name} name={name} wide>
      <Screen>
        <SampleApp overrides={overrides}>
          <ActiveCasesScreen />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
