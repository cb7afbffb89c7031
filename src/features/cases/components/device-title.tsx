import type { ReactNode } from 'react';
import type { CaseDevice } from '../data/detail/case-device.ts';
import styles from './device-title.module.css';

interface DeviceTitleProps {
  device: Pick<CaseDevice, 'labelCode' | 'brand' | 'model'>;
  /** Stands at the end of the line, such as a price. */
  end?: ReactNode;
}

/** Which device a part of a form is about: what its label says, then its make. */
export function DeviceTitle({ device, end }: DeviceTitleProps) {
  const name = [device.brand, device.model].filter(Boolean).join(' ');
  return (
    <h3 className={styles.title}>
      <span>
        <bdi dir="ltr">{device.labelCode}</bdi> · <bdi>{name || '—'}</bdi>
      </span>
      {end}
    </h3>
  );
}
