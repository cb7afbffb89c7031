import { useId } from 'react';
import styles from './slider.module.css';

interface SliderProps {
  /** Must contain the value, as the slider itself only shows a position. */
  label: string;
  value: number;
  onChange: (value: number) => void;
  least?: number;
  most?: number;
  disabled?: boolean;
  testId?: string;
}

/**
 * A whole number between two limits, for rough choices.
 *
 *     <Slider label={t(texts.maxDiscount, { percent })} value={percent} onChange={setPercent} />
 */
export function Slider({ label, value, onChange, least = 0, most = 100, disabled, testId }: SliderProps) {
  const id = useId();
  return (
    <div className={styles.slider}>
      <label htmlFor={id} data-testid={testId && `${testId}-label`}>
        {label}
      </label>
      <input
        id={id}
        type="range"
        className={styles.range}
        min={least}
        max={most}
        value={value}
        onChange={(event) => onChange(event.target.valueAsNumber)}
        disabled={disabled}
        data-testid={testId}
      />
    </div>
  );
}
