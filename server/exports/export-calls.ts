/*
 * Makes files from a shop's data and hands them out. A sales list is written during the request
 * and usually sent back at once, while the accounts are made in the background and fetched later
 * from the list of kept files. Such a file can be fetched in two ways: by a signed-in member, or
 * by the browser itself at an address that carries its own proof. The link call creates that
 * address, and exportDownloads checks it.
 */
import { type Context, Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import { type ExportFormat, mimeTypes, writeSheet } from '#core/export/export-format.ts';
import type { SheetLocale } from '#core/export/sheet.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import { fileStamp } from '#core/time/file-stamp.ts';
import { may, requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { addressOf, requireProof } from '../files/file-addresses.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { readZone } from '../rules/shop-zone.ts';
import { writeAccounts } from './accounts.ts';
import { listExports, makeExport, openExport } from './kept-exports.ts';
import { periodIn } from './period-in.ts';
import { salesSheet } from './sales-sheet.ts';

/** Longer lists are made in the background, and kept until somebody downloads them. */
const MOST_ROWS_AT_ONCE = 5_000;

/** One year, including a leap year. */
const MOST_DAYS = 366;

/** The files that the server makes from a shop's data. */
export function exportCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;

  // The language is the caller's choice, but the time zone is the shop's, so the same sale has the
  // same time in everyone's file.
  async function localeOf(c: Context<MemberCall>, language: string | undefined): Promise<SheetLocale> {
    const zone = await readZone({ tx: database, tenantId: c.get('member').tenantId });
    return { language: languageCodeOf(language), zone };
  }

  return new Hono<MemberCall>()
    .use('/exports/*', async (c, next) => {
      // In Hono this pattern matches /exports itself as well, so the routes below all need this
      // right, and some ask for more.
      requireRights(c.get('member'), 'data.export');
      await next();
    })
    .post('/exports', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const resource = required(body, 'resource', 'text');
      if (body.type !== 'table' || resource !== 'sales') {
        throw new Refusal(422, 'validation_failed', { detail: 'resource' });
      }
      // The same rights as for the page that shows this list.
      if (!may(member, 'sales.create')) requireRights(member, 'reports.financial');
      const format = formatIn(body.format);
      const locale = await localeOf(c, optional(body, 'locale', 'text'));
      const sheet = await salesSheet(database, member, locale, {
        columns: required(body, 'columns', 'list'),
        filters: optional(body, 'filters', 'object') ?? {},
      });
      // The bytes are complete before the number of rows is looked at. For a long list, the
      // background work merely stores them.
      const bytes = await writeSheet(sheet, format, locale);
      // The list from which such a file is fetched later stands in the settings.
      if (sheet.rows.length > MOST_ROWS_AT_ONCE && may(member, 'settings.manage')) {
        await makeExport(context, member, { type: 'table', resource, format }, async () => bytes);
        return c.body(null, 202);
      }
      // With CSV, sales exported on 1 March 2026 at 10:00 in the shop's zone give
      // ventes-20260301-1000.csv.
      const name = `${sheet.name}-${fileStamp(now(), locale.zone)}.${format}`;
      return c.body(bytes, 200, {
        'content-type': mimeTypes[format],
        'content-disposition': `attachment; filename="${name}"`,
      });
    })
    .post('/exports/accounting', async (c) => {
      const member = c.get('member');
      requireRights(member, 'reports.financial');
      const body = await jsonBody(c);
      const format = formatIn(body.format);
      const locale = await localeOf(c, c.req.header('accept-language'));
      // A bad period is refused here, before makeExport adds an entry to the list.
      const period = periodIn(body, locale.zone, MOST_DAYS);
      // The accounts are passed as a function, so that makeExport records the entry as running
      // first. A later error then ends as a failed entry, not as a failed request.
      await makeExport(context, member, { type: 'accounting', resource: null, format }, () =>
        writeAccounts(database, member, period, format, locale),
      );
      return c.body(null, 202);
    })
    .get('/exports', async (c) => {
      const limit = Number(c.req.query('limit') ?? 10);
      return c.json({ data: await listExports(context, c.get('member'), 'other', limit) });
    })
    .get('/exports/:id/file', async (c) => {
      const { content, size } = await openExport(context, c.req.param('id'), c.get('member'));
      return c.body(content, 200, fileHeaders(size));
    })
    .get('/exports/:id/link', async (c) => {
      const id = c.req.param('id');
      // Opening the file checks that it is there and that this member may read it, so no link is
      // given out otherwise. The content is not needed, and cancelling lets go of the stream.
      const { content } = await openExport(context, id, c.get('member'));
      await content.cancel();
      return c.json({ data: { url: addressOf(c, context, `exports/${id}`) } });
    });
}

/** Serves these files to the browser itself, which puts them on the disk as they come: no page can hold a large backup. */
export function exportDownloads(context: ServerContext): Hono {
  return new Hono().get('/:id', async (c) => {
    const id = c.req.param('id');
    // No member is known here, and openExport without one checks only whether the file is still
    // available. The proof must therefore come first, and for the same text that the link call
    // passes to addressOf.
    requireProof(c, context, `exports/${id}`);
    const { content, size, format } = await openExport(context, id);
    const name = `tolvan-ix-${id}.${format === 'csv' ? 'zip' : format}`;
    return c.body(content, 200, {
      ...fileHeaders(size),
      'content-disposition': `attachment; filename="${name}"`,
    });
  });
}

function fileHeaders(size: number) {
  return {
    'content-type': 'application/octet-stream',
    'content-length': String(size),
    'x-content-type-options': 'nosniff',
  };
}

/**
 * The body comes from outside and may hold anything. After this check the format is one of the two
 * that can be requested; 'zip' is not among them, though backups are listed with it.
 */
function formatIn(format: unknown): ExportFormat {
  if (format === 'xlsx' || format === 'csv') return format;
  throw new Refusal(422, 'validation_failed', { detail: 'format' });
}
