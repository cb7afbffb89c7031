import { closedStatuses } from '#core/codes/cases.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { DAY } from '#core/time/durations.ts';

/** Some devices come back with the same fault soon after they were collected. */
const KEPT_AFTER_REPAIR = 30 * DAY;

/** A device that stayed with its owner when the others came back. */
const isAtHome = sql`i.cycle < c.current_cycle AND NOT EXISTS (
  SELECT 1 FROM ${caseItems} n WHERE n.case_id = c.id AND n.reopened_from_item_id = i.id)`;

/** When the unlock code of a device `i` of a repair `c` is deleted. Null while the device is in the shop. */
export const codeEndsAt = sql`(coalesce(i.deleted_at, c.deleted_at, iif(${isAtHome}, i.returned_at, NULL),
  CASE WHEN c.status IN ${closedStatuses} THEN c.status_changed_at END) + ${KEPT_AFTER_REPAIR})`;
