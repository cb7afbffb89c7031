/*
 * Shows a search field that reports while one types and another that only takes submitted codes.
 * Both write their calls to a visible log, which makes the order of the callbacks observable.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { clearFilters } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { SearchField } from './search-field.tsx';
import { searchOrScan } from './search-or-scan.ts';

const searchParts = text(
  'Nom, référence ou code-barres',
  'Name, SKU or barcode',
  'الاسم أو المرجع أو الباركود',
);

export function SearchFieldGallery() {
  const t = useText();
  // Passed back as `value`, so the button that empties it also empties the text in the field.
  const [search, setSearch] = useState('');
  const [log, setLog] = useState<string[]>([]);
  // Appends to the latest lines rather than to the rendered ones, so no entry is lost when one key
  // press logs twice. Typing `abc` and pressing Enter before the pause ends gives `search(abc)
  // submit(abc)`; after the pause, Enter adds only `submit(abc)`.
  const say = (line: string) => setLog((lines) => [...lines, line]);
  return (
    <Sample name="searches while one types; takes codes only" wide>
      <div style={{ display: 'grid', gap: 12, maxWidth: 480 }}>
        <SearchField
          label={t(searchParts)}
          value={search}
          onSearch={(words) => {
            setSearch(words);
            say(`search(${words})`);
          }}
          onSubmit={(code) => say(`submit(${code})`)}
          canScan
          testId="parts-search"
        />
        <SearchField
          label={t(searchOrScan())}
          onSubmit={(code) => say(`open(${code})`)}
          testId="shell.search"
        />
        <IntentButton
          label={t(clearFilters)}
          variant="outline"
          onPress={() => setSearch('')}
          testId="clear-filters"
        />
        <output data-testid="log">{log.join(' ')}</output>
      </div>
    </Sample>
  );
}
