/*
 * Shows an enabled and a disabled slider that share one value, so moving the first also moves the
 * second and rewrites both labels.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Sample } from '../gallery/sample.tsx';
import { Slider } from './slider.tsx';

const discount = text('Remise : {percent}', 'Discount: {percent}', 'التخفيض: {percent}');

export function Sliders() {
  const t = useText();
  const format = useFormats();
  const [percent, setPercent] = useState(25);
  // The slider counts whole percents, but the formatter gets a hundred times as much: 25 is passed
  // as 2500.
  const slider = {
    label: t(discount, { percent: format.percent(percent * 100) }),
    value: percent,
    onChange: setPercent,
  };
  return (
    <Sample name="open, disabled">
      <Slider {...slider} />
      <Slider {...slider} disabled />
    </Sample>
  );
}
