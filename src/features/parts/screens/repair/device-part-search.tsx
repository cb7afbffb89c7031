/*
 * Lets somebody find a part by typing or scanning and hands it to `onPick`. Submitted text is
 * first tried as a code, which picks the part at once; meanwhile `FoundParts` lists matches for
 * the same text. The list has two portions, parts that fit the device and universal ones, which
 * load separately and are counted together. If a search finds neither, it is repeated without the
 * brand, so that parts for other devices show up.
 */
import { useId, useState } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { NoPartFound } from '../../components/picker/no-part-found.tsx';
import { PartMatch } from '../../components/picker/part-match.tsx';
import { useNewPart } from '../../components/picker/use-new-part.ts';
import { findPartByCode } from '../../data/catalogue/part-detail.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import type { CaseDeviceChoice } from '../../data/repair/case-part-lines.ts';
import { partsForDeviceProvider } from '../../data/repair/parts-for-device.ts';
import { universal as universalLabel } from '../../texts.ts';
import styles from './device-part-search.module.css';
import * as texts from './texts.ts';

interface DevicePartSearchProps {
  device: CaseDeviceChoice | undefined;
  onPick: (part: PartSummary) => void;
  error: string | undefined;
}

/** Finds parts for a device, by their code or among those that fit it. */
export function DevicePartSearch({ device, onPick, error }: DevicePartSearchProps) {
  const t = useText();
  const container = useContainer();
  const errorId = useId();
  const [search, setSearch] = useState('');
  // Starts switched on. The switch is shown only if the device has a brand, and its position is
  // kept when another device is selected.
  const [onlyFitting, setOnlyFitting] = useState(true);
  // A brand of spaces counts as no brand: the switch disappears and the list is not narrowed to a
  // device.
  const brand = device?.brand?.trim() ?? '';
  const model = device?.model?.trim() ?? '';

  async function takeCode(code: string) {
    const viewer = container.read(viewerProvider);
    const part = viewer && (await findPartByCode(container.read(appDatabaseProvider), viewer, code));
    // If no part has this code, the text stays in the field and the list goes on showing matches
    // for it.
    if (!part) return;
    onPick(part);
    // Emptying the field after a pick makes it ready for the next code and brings back the
    // unsearched list.
    setSearch('');
  }

  return (
    <Stack gap={2}>
      <SearchField
        label={t(texts.searchHint)}
        value={search}
        onSearch={setSearch}
        onSubmit={takeCode}
        canScan
        fillsForm
        errorId={error && errorId}
        testId="picker-search"
      />
      {error && (
        <Note tone="danger" id={errorId} testId="picker-no-parts">
          {error}
        </Note>
      )}
      {brand && (
        <Switch
          label={t(texts.compatibleWith, { device: `${brand} ${model}`.trim() })}
          checked={onlyFitting}
          onChange={setOnlyFitting}
          testId="picker-compatible"
        />
      )}
      <FoundParts search={search} brand={onlyFitting ? brand : ''} model={model} onPick={onPick} />
    </Stack>
  );
}

interface FoundPartsProps {
  search: string;
  /** If empty, all parts are offered. */
  brand: string;
  model: string;
  onPick: (part: PartSummary) => void;
  /** Whether none of the parts fits the device. */
  areOthers?: boolean;
}

function FoundParts({ search, brand, model, onPick, areOthers = false }: FoundPartsProps) {
  const t = useText();
  // A part made here is handed to `onPick` straight away, so it need not be searched for
  // afterwards. `add` can be missing, which is why the button below depends on it.
  const add = useNewPart({ searched: search, onMade: onPick, testId: 'picker-new' });
  const device = { search, brand, model };
  // Gives a function from a limit to a provider, so that `usePortion` can ask for the same query
  // with different limits. Both kinds share the search, brand and model and differ only in `are`.
  const partsThat = (are: 'fitting' | 'universal') => (limit: number) =>
    partsForDeviceProvider({ ...device, are, limit });
  // Both portions are requested on every render, ahead of the early returns below, because React
  // needs the same hooks in the same order each time.
  const fitting = usePortion(50, partsThat('fitting'));
  const universal = usePortion(50, partsThat('universal'));
  const row = (part: PartSummary) => (
    <PartMatch key={part.id} part={part} onPick={onPick} testId={`picker-part-${part.id}`} />
  );
  // Nothing is listed until both counts are known; otherwise a missing count could pass for no
  // results. The view follows the portion that is still missing, the fitting one first if both
  // are.
  if (fitting.count === undefined || universal.count === undefined) {
    return (
      <NoDataView
        of={partsThat(fitting.count === undefined ? 'fitting' : 'universal')(50)}
        skeleton={{ variant: 'list', count: 3, testId: 'picker-loading' }}
        failed={{
          detail: t(texts.notLoaded),
          retryTestId: 'picker-load-retry',
          testId: 'picker-load-error',
        }}
      />
    );
  }
  // The repeated search has an empty brand, so this condition cannot hold again and the component
  // nests one level at most. A blank search is not repeated. For example, a search with 0 fitting
  // and 0 universal parts for a known brand is run once more with `areOthers` set.
  const count = fitting.count + universal.count;
  // A part may be there without this model in its list. Otherwise somebody would make it a second time.
  if (count === 0 && brand && search.trim())
    return <FoundParts search={search} brand="" model={model} onPick={onPick} areOthers />;
  // The number of results is given only during a search. With `areOthers`, a note says that none
  // fits, and a new part can still be made although the list below has entries. If even the wider
  // search finds nothing, `NoPartFound` takes that place.
  return (
    <div className={styles.found}>
      <RowsFound count={search ? count : undefined} />
      {count === 0 && <NoPartFound searched={search} onMade={onPick} testId="picker-no-results" />}
      {areOthers && count > 0 && (
        <Stack gap={2}>
          <Note size="m">{t(texts.noneFits)}</Note>
          {add && (
            <Row>
              <IntentButton {...add} variant="outline" />
            </Row>
          )}
          <p className={styles.heading}>{t(texts.forOthers)}</p>
        </Stack>
      )}
      {fitting.data?.map(row)}
      <Rest of={fitting} />
      {universal.count > 0 && <p className={styles.heading}>{t(universalLabel)}</p>}
      {universal.data?.map(row)}
      <Rest of={universal} />
    </div>
  );
}
