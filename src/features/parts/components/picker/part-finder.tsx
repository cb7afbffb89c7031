import { type ReactNode, useId, useState } from 'react';
import { oneByOne } from '#core/data/one-by-one.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Announced } from '#core/ui/announced.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { findMeantPart } from '../../data/catalogue/find-meant-part.ts';
import { partMatchesProvider } from '../../data/catalogue/part-list.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import styles from './part-finder.module.css';
import { PartMatch } from './part-match.tsx';
import { enterAddsFirst, noPartFound, searchOrScanPart, unknownCode } from './texts.ts';
import { useNewPart } from './use-new-part.ts';

interface PartFinderProps {
  /** Called for each found part whose stock is counted. Several calls can come before the next render. */
  onPick: (part: PartSummary) => unknown;
  /** Shown for a part whose stock is not counted. `{name}` is replaced by its name. */
  untracked: Text;
  /**
   * The ids of parts that are in the list already. They are left out of the suggestions, but can still be scanned.
   */
  chosen?: readonly string[];
  /** Whether the parts are delivered. Those that are not in the catalogue yet can be added to it then. */
  isDelivery?: boolean;
  /** The form's message if the list is empty. */
  error?: string | undefined;
  testIds: { search: string; match: string; noMatch: string; notice: string; error?: string };
}

/**
 * Finds parts for a list, by scanning or typing. Enter takes the first match, even before the suggestions show it.
 *
 *     <PartFinder onPick={addLine} untracked={texts.notStocked} error={form.error('lines')} testIds={…} />
 */
export function PartFinder({
  onPick,
  untracked,
  chosen = [],
  isDelivery = false,
  error,
  testIds,
}: PartFinderProps) {
  const t = useText();
  const container = useContainer();
  const errorId = useId();
  const [search, setSearch] = useState('');
  // Otherwise people would make a part anew that was only deactivated.
  const showInactive = isDelivery;
  /** What became of the last code. The same one is scanned several times, and said each time. */
  const [outcome, setOutcome] = useState<Outcome>({ words: '', isProblem: false, turn: 0 });
  // Looks scanned codes up in the order in which they were scanned.
  const [inTurn] = useState(oneByOne);

  const tell = (words: string, isProblem: boolean, unknown?: string) =>
    setOutcome(({ turn }) => ({ words, isProblem, unknown, turn: turn + 1 }));

  function take(part: PartSummary) {
    tell(part.trackStock ? part.name : t(untracked, { name: part.name }), !part.trackStock);
    if (part.trackStock) onPick(part);
  }

  /** Clears the field before the code is looked up, so that the next one can be scanned. */
  function submit(text: string) {
    setSearch('');
    void inTurn(async () => {
      const viewer = container.read(viewerProvider);
      const database = container.read(appDatabaseProvider);
      const part = viewer && (await findMeantPart(database, viewer, text, { showInactive, chosen }));
      if (part) take(part);
      else tell(t(unknownCode, { code: text }), true, text);
    });
  }

  const add = useNewPart({
    searched: search.trim() || outcome.unknown,
    isDelivered: true,
    onMade(part) {
      setSearch('');
      take(part);
    },
    testId: `${testIds.search}-new`,
  });
  const newPart = isDelivery && add && <IntentButton {...add} variant="outline" />;

  return (
    <div className={styles.finder}>
      <Stack gap={2}>
        <SearchField
          label={t(searchOrScanPart)}
          value={search}
          onSearch={setSearch}
          onSubmit={submit}
          canScan
          fillsForm
          errorId={error && errorId}
          testId={testIds.search}
        />
        <Announced key={outcome.turn}>{outcome.words}</Announced>
        {outcome.isProblem && (
          <Note tone="danger" size="m" testId={testIds.notice}>
            {outcome.words}
          </Note>
        )}
        {outcome.unknown && !search.trim() && newPart}
        {error ? (
          <Note tone="danger" id={errorId} testId={testIds.error}>
            {error}
          </Note>
        ) : (
          <Note>{t(enterAddsFirst)}</Note>
        )}
        {search.trim() && (
          <Matches
            search={search}
            chosen={chosen}
            onPick={(part) => {
              setSearch('');
              take(part);
            }}
            showInactive={showInactive}
            ifNone={newPart}
            testIds={testIds}
          />
        )}
      </Stack>
    </div>
  );
}

interface Outcome {
  readonly words: string;
  readonly isProblem: boolean;
  /** The text or code that nothing was found for. */
  readonly unknown?: string | undefined;
  readonly turn: number;
}

interface MatchesProps extends Required<Pick<PartFinderProps, 'chosen' | 'onPick' | 'testIds'>> {
  search: string;
  showInactive: boolean;
  /** What leads on if nothing is found. */
  ifNone: ReactNode;
}

function Matches({ search, chosen, onPick, showInactive, ifNone, testIds }: MatchesProps) {
  const t = useText();
  const found = usePortion(6, (limit) =>
    partMatchesProvider({ search, trackedOnly: true, showInactive, without: chosen, limit }),
  );
  return (
    <div>
      <RowsFound count={found.count} />
      {found.count === 0 && (
        <Stack gap={2}>
          <Note size="m" testId={testIds.noMatch}>
            {t(noPartFound)}
          </Note>
          {ifNone}
        </Stack>
      )}
      {found.data?.map((part) => (
        <PartMatch key={part.id} part={part} onPick={onPick} testId={`${testIds.match}-${part.id}`} />
      ))}
      <Rest of={found} />
    </div>
  );
}
