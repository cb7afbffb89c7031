import { UserText } from '#core/ui/list/user-text.tsx';
import { type CaseSummary, caseDeviceLine } from '../data/case-summary.ts';
import styles from './case-devices.module.css';

/** The first device of a repair, and how many more there are. Without room only its name is shortened. */
export function CaseDevices({ repair, lines = 1 }: { repair: CaseSummary; lines?: 1 | 2 }) {
  const more = repair.itemCount - 1;
  return (
    <span className={styles.devices}>
      <span className={styles.first}>
        <UserText lines={lines}>{caseDeviceLine({ ...repair, itemCount: 1 })}</UserText>
      </span>
      {more > 0 && <bdi dir="ltr">+{more}</bdi>}
    </span>
  );
}
