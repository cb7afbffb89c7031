import { groupBy } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { type Rule, through } from '../settle.ts';

/** What follows when a device comes in, or will not be repaired. */
export const deviceStep: Step = async (shop, { op, entity_id: id }, _, before) => {
  const device = (await shop.read(caseItems, id))!;
  if (op === 'create') {
    // The intake offers the problems that come up most first.
    const known = await shop.find(commonProblems, sql`id IN ${readTexts(device.reportedProblemIds)}`);
    for (const problem of known) {
      await shop.update(commonProblems, problem.id, { usageCount: problem.usageCount + 1 });
    }
  }
  const isGivenUp = ({ decision }: Pick<Row<typeof caseItems>, 'decision'>) =>
    decision === 'refused' || decision === 'not_repairable';
  const isNews = isGivenUp(device) && !(before && isGivenUp(before as Row<typeof caseItems>));
  if (isNews && device.diagnosisFee === 0 && device.deviceCategoryId) {
    const category = await shop.read(deviceCategories, device.deviceCategoryId);
    const diagnosisFee = category?.defaultDiagnosisFee ?? 0;
    await shop.updateIfChanged(caseItems, device, { diagnosisFee });
  }
};

/** The price version that the customer of each device said yes to. */
export const agreedVersions: Rule = {
  follows: [through(quoteVersions, 'caseItemId'), through(caseItems, 'id')],
  async bringUpToDate(shop, ids) {
    const accepted = groupBy(
      await shop.find(quoteVersions, sql`case_item_id IN ${ids} AND status = 'accepted'`),
      ({ caseItemId }) => caseItemId,
    );
    for (const device of await shop.find(caseItems, sql`id IN ${ids}`)) {
      const [last] = (accepted.get(device.id) ?? []).sort((a, b) => b.version - a.version);
      const agreedQuoteVersionId = device.decision === 'accepted' ? (last?.id ?? null) : null;
      await shop.updateIfChanged(caseItems, device, { agreedQuoteVersionId });
    }
  },
};
