/*
 * Answers a download request for a report with a workbook or a PDF. An unknown report or a missing
 * right is refused before the shop or the figures are read. The shop's row then gives time zone
 * and currency, the query gives period and filters, and the report's own `load` fetches the
 * sections. Both formats are built from these same sections.
 */
import { Hono } from 'hono';
import { permissions } from '#core/auth/permissions.ts';
import { sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { mimeTypes } from '#core/export/export-format.ts';
import { writeXlsx } from '#core/export/write-xlsx.ts';
import { formatsFor } from '#core/l10n/formats.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import { currencyOf } from '#core/money/currency.ts';
import { periodOf } from '#core/time/period.ts';
import { zoneOf } from '#core/time/zone.ts';
import {
  describeFilters,
  isReportId,
  type ReportViewer,
  readReportQuery,
  reportDocument,
  reportSheets,
  reports,
} from '#features/reports/data/index.ts';
import { type Member, may, requireRights } from '../accounts/member.ts';
import { viewerOf } from '../accounts/viewer-of.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';
import { writeDocument } from '../pdf/write-document.ts';
import { shops } from '../store/server-tables.ts';
import { periodIn } from './period-in.ts';

/** Longer reports are not made as PDF: nobody prints so many pages. */
const MOST_ROWS_ON_PAPER = 2_000;

/** The app's reports as files, with the same figures and the same limits on what the member may see. */
export function reportCalls({ database, now }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().get('/reports/:report/export', async (c) => {
    const member = c.get('member');
    const id = c.req.param('report');
    if (!isReportId(id)) throw new Refusal(404, 'not_found');
    const { title, needs, filters: keys, load } = reports[id];
    // `data.export` comes on top of the rights that the report itself needs.
    requireRights(member, 'data.export', ...needs);

    const shop = await database.first(sql`SELECT * FROM ${shops} WHERE id = ${member.tenantId}`, shops);
    const zone = zoneOf(shop?.timezone);
    const language = languageCodeOf(c.req.header('accept-language'));
    const reader = { t: textIn(language), format: formatsFor(language, currencyOf(shop?.currency), zone) };
    const query = c.req.query();
    // Only a report with a period filter must be sent `from` and `to`. For the others `load` still
    // gets a period, today, but the file name and the PDF get none.
    const period = keys.includes('period') ? periodIn(query, zone) : undefined;
    const chosen = readReportQuery(keys, query);
    const viewer = { ...readerOf(member), now: now() };
    const sections = await load(database, viewer, {
      ...chosen,
      period: period ?? periodOf('today', now(), zone),
    });

    const name = [id, ...(period ? [period.from, period.to] : [])].join('_');
    const answer = (bytes: Uint8Array<ArrayBuffer>, format: 'xlsx' | 'pdf') =>
      c.body(bytes, 200, {
        'content-type': mimeTypes[format],
        'content-disposition': `attachment; filename="${name}.${format}"`,
      });
    // Workbooks are answered before the row limit is checked, so a report too long for paper can
    // still be had as xlsx.
    if (query.format === 'xlsx') {
      return answer(await writeXlsx(reportSheets(sections, { ...reader, zone }), { language, zone }), 'xlsx');
    }
    if (query.format !== 'pdf') throw new Refusal(422, 'validation_failed', { detail: 'format' });
    // Rows are counted over all sections: two sections of 1,200 rows make 2,400 and are refused,
    // while exactly 2,000 pass.
    if (sumOf(sections, ({ rows }) => rows.length) > MOST_ROWS_ON_PAPER) {
      throw new Refusal(422, 'export_too_large');
    }
    const filters = await describeFilters(database, member.tenantId, chosen, reader);
    const document = reportDocument({
      ...reader,
      shopName: shop?.name ?? '',
      title,
      period,
      filters,
      sections,
      now: now(),
      language,
    });
    return answer(await writeDocument(document), 'pdf');
  });
}

function readerOf(member: Member): Omit<ReportViewer, 'now'> {
  // Asks `may` once for each permission and keeps those granted as a set. `now` is left to the
  // caller, which adds it.
  return { ...viewerOf(member), may: new Set(permissions.filter((permission) => may(member, permission))) };
}
