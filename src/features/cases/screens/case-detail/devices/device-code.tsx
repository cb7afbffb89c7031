import { type CaseDevice, caseDeviceName } from '../../../data/detail/case-device.ts';
import styles from './device-code.module.css';

/** The code on a device's label. Hidden if the device is called by it anyway. */
export function DeviceCode({ device }: { device: CaseDevice }) {
  if (caseDeviceName(device) === device.labelCode) return null;
  return (
    <bdi dir="ltr" className={styles.code}>
      {device.labelCode}
    </bdi>
  );
}
