/*
 * Two galleries of the fields for choosing: one for select fields, one for checkboxes, switches,
 * radio groups and segmented choices. Each keeps its values in local state that several samples
 * share, so using one sample often changes others. Some samples have a fixed value instead, to
 * hold a condition such as invalid or mixed in place.
 */
import { mdiChartBar, mdiShapeOutline, mdiTable } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { Checkbox } from './checkbox.tsx';
import { RadioGroup } from './radio-group.tsx';
import { SegmentedChoice } from './segmented-choice.tsx';
import { SelectField } from './select-field.tsx';
import { Switch } from './switch.tsx';

const category = text('Catégorie', 'Category', 'الفئة');
const brand = text('Marque', 'Brand', 'العلامة');
/**
 * The error text of the invalid samples; the `required` prop on other samples is a separate thing.
 */
const required = text('Ce champ est obligatoire', 'This field is required', 'هذا الحقل مطلوب');
const screens = text('Écrans', 'Screens', 'الشاشات');
const batteries = text('Batteries', 'Batteries', 'البطاريات');
const connectors = text('Connecteurs de charge', 'Charging ports', 'منافذ الشحن');
const refund = text('Montant reçu', 'Amount received', 'المبلغ المستلم');
const now = text('Rembourser maintenant', 'Refund now', 'الإرجاع الآن');
const credit = text('Garder en avoir', 'Keep as credit', 'الاحتفاظ به كرصيد');
const later = text(
  'Le client pourra le dépenser à sa prochaine visite.',
  'The customer can spend it on the next visit.',
  'يمكن للزبون إنفاقه في زيارته القادمة.',
);
const charger = text('Avec son chargeur', 'With its charger', 'مع الشاحن');
const shortcuts = text("Raccourcis d'une touche", 'Single-key shortcuts', 'اختصارات بمفتاح واحد');
const chart = text('Graphique', 'Chart', 'رسم بياني');
const table = text('Tableau', 'Table', 'جدول');
/**
 * Brand names are the same in every language, so they are plain strings. Splitting at spaces works
 * only while each name is a single word.
 */
const brands =
  'Apple Google Honor Huawei Infinix Itel Nokia Oppo Realme Samsung Sony Tecno Vivo Xiaomi ZTE'.split(' ');

/**
 * The invalid field always gets `undefined` as its value but reports to `setPart`, so a choice
 * made there appears in the first field, and the error stays.
 */
export function SelectFieldGallery() {
  const t = useText();
  const [part, setPart] = useState<string>();
  const [maker, setMaker] = useState('Samsung');
  // Covers three kinds of option: plain, with a detail line, and disabled.
  const parts = [
    { value: 'screen', label: t(screens) },
    { value: 'battery', label: t(batteries), detail: 'Li-Ion, Li-Po' },
    { value: 'port', label: t(connectors), disabled: true },
  ];
  // The name serves as value and label alike, so the starting value `Samsung` has to match an
  // entry of `brands` exactly.
  const makers = brands.map((name) => ({ value: name, label: name }));
  return (
    <Sample name="few, many with search, invalid, disabled">
      <SelectField
        label={t(category)}
        value={part}
        onChange={setPart}
        options={parts}
        required
        testId="few"
      />
      <SelectField label={t(brand)} value={maker} onChange={setMaker} options={makers} testId="many" />
      <SelectField
        label={t(category)}
        value={undefined}
        onChange={setPart}
        options={parts}
        icon={mdiShapeOutline}
        error={t(required)}
      />
      <SelectField label={t(brand)} value={maker} onChange={setMaker} options={makers} disabled />
    </Sample>
  );
}

/**
 * Three states drive all the samples, one for each kind of value: on or off, the radio choice, and
 * the selected segment.
 */
export function ChoiceGallery() {
  const t = useText();
  // Some samples show `!on`, so one of each pair is ticked while the other is not. Their handlers
  // flip the state rather than store the value they receive, which would be the wrong way round.
  // The mixed and invalid checkboxes keep their look and pass `true` when pressed, which ticks the
  // first box.
  const [on, setOn] = useState(true);
  // Must be the `value` of an entry in `choices`. It starts at `credit` because `now` is disabled
  // in the first group.
  const [choice, setChoice] = useState('credit');
  // Shared by both segmented choices, whose options reuse the values `chart` and `table` under
  // different labels. Selecting the second segment in one therefore selects the second in the
  // other too. `port` exists only in the second one and is disabled there, so the first is never
  // left without a match.
  const [view, setView] = useState('chart');
  // The second radio group copies only `value` and `label`, so `now` can be chosen there. The
  // first group then receives `now` as its value although that option is disabled in it.
  const choices = [
    { value: 'now', label: t(now), disabled: true },
    { value: 'credit', label: t(credit), detail: t(later) },
  ];
  return (
    <>
      <Sample name="checkbox" wide>
        <Checkbox label={t(charger)} checked={on} onChange={setOn} />
        <Checkbox label={t(charger)} checked={!on} onChange={() => setOn(!on)} detail={t(later)} />
        <Checkbox label={t(charger)} checked="mixed" onChange={setOn} />
        <Checkbox label={t(charger)} checked={false} onChange={setOn} error={t(required)} />
        <Checkbox label={t(charger)} checked onChange={setOn} disabled />
      </Sample>
      <Sample name="switch" wide>
        <Switch label={t(shortcuts)} detail="N, /, ?" checked={on} onChange={setOn} />
        <Switch label={t(shortcuts)} checked={!on} onChange={() => setOn(!on)} />
        <Switch label={t(shortcuts)} checked onChange={setOn} disabled />
      </Sample>
      <Sample name="radio group" wide>
        <RadioGroup label={t(refund)} value={choice} onChange={setChoice} options={choices} required />
        <RadioGroup
          label={t(refund)}
          value={undefined}
          onChange={setChoice}
          options={choices.map(({ value, label }) => ({ value, label }))}
          row
          error={t(required)}
        />
      </Sample>
      <Sample name="segmented choice">
        <SegmentedChoice
          label={t(category)}
          value={view}
          onChange={setView}
          options={[
            { value: 'chart', label: t(chart), icon: mdiChartBar },
            { value: 'table', label: t(table), icon: mdiTable },
          ]}
        />
        <SegmentedChoice
          label={t(category)}
          value={view}
          onChange={setView}
          options={[
            { value: 'chart', label: t(screens) },
            { value: 'table', label: t(batteries) },
            { value: 'port', label: t(connectors), disabled: true },
          ]}
        />
      </Sample>
    </>
  );
}
