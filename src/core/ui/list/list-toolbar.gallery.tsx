/*
 * Shows the toolbar above a list twice: with a search, filters and an action, and with the search
 * alone. `Toolbars` holds the chosen flags and the chosen tag in its state. The chips change them,
 * and the button that clears both is only passed on while at least one is set.
 */
import { mdiFileExportOutline } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { ChoiceChips, FilterChips } from '../chips/filter-chips.tsx';
import { SearchField } from '../fields/search-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { ListToolbar } from './list-toolbar.tsx';

const search = text('Rechercher un nom ou un numéro…', 'Search a name or number…', 'ابحث عن اسم أو رقم…');
const exportLabel = text('Exporter', 'Export', 'تصدير');
const tag = text('Tag', 'Tag', 'وسم');

/**
 * The keys become the values of the chips, so the set of selected flags holds these keys and not
 * the translated labels.
 */
const flags: Record<string, Text> = {
  vip: text('VIP', 'VIP', 'VIP'),
  owing: text('Avec dette', 'With debt', 'عليه دين'),
  late: text('Paie en retard', 'Pays late', 'يتأخر في الدفع'),
  blacklisted: text('Liste noire', 'Blacklisted', 'قائمة سوداء'),
};
const tags = ['Entreprise', 'Revendeur', 'جامعة'].map((value) => ({ value, label: value }));

export function Toolbars() {
  const t = useText();
  // Starts with a flag that is on, so the button that clears the filters is there from the
  // beginning.
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set(['owing']));
  const [chosen, setChosen] = useState<string>();
  const field = <SearchField label={t(search)} onSearch={() => {}} canScan />;
  // Sets a new empty set instead of emptying the old one, because React compares state by identity
  // and would not render again for the same set.
  function clear() {
    setSelected(new Set());
    setChosen(undefined);
  }
  return (
    <>
      <Sample name="search, filters, an action" wide>
        <ListToolbar
          search={field}
          filters={
            <>
              <FilterChips
                options={Object.entries(flags).map(([value, label]) => ({ value, label: t(label) }))}
                selected={selected}
                onChange={setSelected}
              />
              <ChoiceChips label={t(tag)} options={tags} value={chosen} onChange={setChosen} />
            </>
          }
          onClearFilters={selected.size > 0 || chosen ? clear : undefined}
          actions={<IconButton label={t(exportLabel)} icon={mdiFileExportOutline} onPress={() => {}} />}
        />
      </Sample>
      <Sample name="search alone" wide>
        <ListToolbar search={field} />
      </Sample>
    </>
  );
}
