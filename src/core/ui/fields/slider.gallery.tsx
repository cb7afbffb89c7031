import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { Slider } from './slider.tsx';

const discount = text('Remise : {percent} %', 'Discount: {percent}%', 'التخفيض: {percent}%');

export function Sliders() {
  const t = useText();
  const [percent, setPercent] = useState(25);
  const slider = { label: t(discount, { percent }), value: percent, onChange: setPercent };
  return (
    <Sample name="open, disabled">
      <Slider {...slider} />
      <Slider {...slider} disabled />
    </Sample>
  );
}
