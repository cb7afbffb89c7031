/*
 * Shows chips in their main uses: in a group, with counts, as a form field, and behind filter
 * menus. All samples live in one component and keep their choices in its state, so some of them
 * move together. Nothing is stored beyond that state.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { ChipField } from '../fields/chip-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Chip } from './chip.tsx';
import { ChipGroup } from './chip-group.tsx';
import { FilterMenu, FiltersMenu } from './filter-menu.tsx';

const category = text('Catégorie', 'Category', 'الفئة');
const everything = text('Toutes', 'All', 'الكل');
const screens = text('Écrans', 'Screens', 'الشاشات');
const batteries = text('Batteries', 'Batteries', 'البطاريات');
const required = text('Ce champ est obligatoire', 'This field is required', 'هذا الحقل مطلوب');

export function Chips() {
  const t = useText();
  // Shared by both chip groups. The second chip of each group shows the negation, so exactly one
  // is selected, and pressing either chip, even the selected one, swaps them in both groups.
  const [isOn, setOn] = useState(true);
  // Starts undefined, so the field opens unanswered. The invalid field writes here too but is
  // given a fixed undefined value, so a pick there shows up in the first field.
  const [answer, setAnswer] = useState<string>();
  const [one, setOne] = useState<string>();
  // Starts with both options, so the menu chip opens with two values listed after its label. Its
  // none entry hands back an empty set.
  const [several, setSeveral] = useState<ReadonlySet<string>>(new Set(['screen', 'battery']));
  const options = [
    { value: 'screen', label: t(screens) },
    { value: 'battery', label: t(batteries) },
  ];
  // Spread into both menus, which differ only in how they hold the choice: one value or undefined,
  // against a set.
  const filter = { label: t(category), options, noneLabel: t(everything) };
  return (
    <>
      <Sample name="in a group">
        <ChipGroup label={t(category)}>
          <Chip label={t(screens)} selected={isOn} onToggle={() => setOn(!isOn)} />
          <Chip label={t(batteries)} selected={!isOn} onToggle={() => setOn(!isOn)} />
        </ChipGroup>
      </Sample>
      <Sample name="with what they lead to">
        <ChipGroup>
          <Chip label={t(screens)} count="4" selected={isOn} onToggle={() => setOn(!isOn)} />
          <Chip label={t(batteries)} count="17" selected={!isOn} onToggle={() => setOn(!isOn)} />
        </ChipGroup>
      </Sample>
      <Sample name="a field of a form, invalid">
        <ChipField label={t(category)} options={options} value={answer} onChange={setAnswer} required />
        <ChipField
          label={t(category)}
          options={options}
          value={undefined}
          onChange={setAnswer}
          error={t(required)}
        />
      </Sample>
      <Sample name="a filter with many values: one at most, several">
        <FilterMenu {...filter} value={one} onChange={setOne} />
        <FiltersMenu {...filter} selected={several} onChange={setSeveral} />
      </Sample>
    </>
  );
}
