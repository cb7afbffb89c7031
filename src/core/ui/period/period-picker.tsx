import { mdiCalendar } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { today } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { clockProvider } from '#core/time/clock.ts';
import { formatDay } from '#core/time/format-date.ts';
import { type Period, type PeriodPreset, periodOf } from '#core/time/period.ts';
import { defaultZone, type Zone } from '#core/time/zone.ts';
import { Chip } from '../chips/chip.tsx';
import { ChipGroup } from '../chips/chip-group.tsx';
import { FilterMenu } from '../chips/filter-menu.tsx';
import { periodLabel, pickPeriod } from './pick-period.tsx';

const presetLabels: Record<PeriodPreset, Text> = {
  today,
  last7: text('7 j', '7 d', '7 أيام'),
  last30: text('30 j', '30 d', '30 يومًا'),
  last90: text('90 j', '90 d', '90 يومًا'),
  thisMonth: text('Ce mois', 'This month', 'هذا الشهر'),
};
const custom = text('Personnalisé', 'Custom', 'مخصّص');

const anyDay = text('Toutes les dates', 'Any date', 'كل التواريخ');

interface PeriodPickerProps {
  /** Undefined for all days. */
  value: Period | undefined;
  /** Called with a period; with `undefined` only if the picker is `clearable`. */
  onChange: (period: Period | undefined) => void;
  presets: readonly PeriodPreset[];
  /** Pressing the selected preset again removes it. */
  clearable?: boolean;
  /** "Period" by default. */
  label?: string;
  /** For a list with many filters: one button with a menu, in place of a chip for each preset. */
  folded?: boolean;
  zone?: Zone;
  testId?: string;
}

/**
 * Chooses the days for a list or a report: one of some presets, or two days from a calendar.
 *
 *     <PeriodPicker value={period} onChange={setPeriod} presets={['today', 'last7', 'thisMonth']} clearable />
 */
export function PeriodPicker(props: PeriodPickerProps) {
  const { value, onChange, presets, clearable = false, folded, zone = defaultZone, testId } = props;
  const t = useText();
  const language = useLanguage();
  const container = useContainer();
  const periodNow = (preset: PeriodPreset) => periodOf(preset, container.read(clockProvider)(), zone);

  function toggle(preset: PeriodPreset) {
    if (value?.preset !== preset) onChange(periodNow(preset));
    else if (clearable) onChange(undefined);
  }

  async function pickDays() {
    const now = periodNow('today');
    const period = await pickPeriod(container, { ...(value ?? now), zone }, now.to);
    if (period) onChange(period);
  }

  const label = props.label ?? t(periodLabel);
  const days = [value?.from, value?.to].map((day) => day && formatDay(day, language, { bare: true }));
  const customLabel = value?.preset === 'custom' ? isolate(days.join(' – ')) : t(custom);
  if (folded) {
    return (
      <FilterMenu
        label={label}
        options={[
          ...presets.map((preset) => ({ value: preset, label: t(presetLabels[preset]) })),
          { value: 'custom', label: customLabel },
        ]}
        noneLabel={t(anyDay)}
        value={value?.preset}
        onChange={(preset) => {
          if (preset === 'custom') void pickDays();
          else onChange(preset && periodNow(preset));
        }}
        {...(testId && { testId })}
      />
    );
  }
  return (
    <ChipGroup label={label} scrolls testId={testId}>
      {presets.map((preset) => (
        <Chip
          key={preset}
          label={t(presetLabels[preset])}
          selected={value?.preset === preset}
          onToggle={() => toggle(preset)}
          testId={`tvx-period.${preset}`}
        />
      ))}
      <Chip
        label={customLabel}
        icon={mdiCalendar}
        selected={value?.preset === 'custom'}
        onToggle={pickDays}
        testId="tvx-period.custom"
      />
    </ChipGroup>
  );
}
