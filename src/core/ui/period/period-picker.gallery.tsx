/*
 * Shows two `PeriodPicker`s with separate state: one starts empty and can be cleared, the other
 * starts with two given days.
 */
import { useState } from 'react';
import { customPeriod, type Period } from '#core/time/period.ts';
import { Sample } from '../gallery/sample.tsx';
import { PeriodPicker } from './period-picker.tsx';

export function PeriodPickerGallery() {
  const [period, setPeriod] = useState<Period>();
  // The type includes `undefined` because `onChange` may pass it, although a picker that isn't
  // `clearable` passes only periods.
  const [picked, setPicked] = useState<Period | undefined>(customPeriod('2026-03-02', '2026-03-15'));
  return (
    <Sample name="no period, picked days">
      <PeriodPicker
        value={period}
        onChange={setPeriod}
        presets={['today', 'last7', 'last30', 'thisMonth']}
        clearable
        testId="clearable"
      />
      <PeriodPicker
        value={picked}
        onChange={setPicked}
        presets={['today', 'last7', 'last30', 'last90']}
        testId="picked"
      />
    </Sample>
  );
}
