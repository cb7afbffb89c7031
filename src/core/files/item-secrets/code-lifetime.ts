import { closedStatuses } from '#core/codes/cases.ts';
import { sql } from '#core/db/sql.ts';
import { DAY } from '#core/time/durations.ts';

/** Some devices come back with the same fault soon after they were collected. */
const KEPT_AFTER_REPAIR = 30 * DAY;

/** When the unlock code of a device `i` of a repair `c` is deleted. Null while the device is in the shop. */
export const codeEndsAt = sql`(coalesce(i.deleted_at, c.deleted_at,
  CASE WHEN c.status IN ${closedStatuses} THEN c.status_changed_at END) + ${KEPT_AFTER_REPAIR})`;
