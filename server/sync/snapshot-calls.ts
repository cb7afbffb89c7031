/*
 * Lets a device order a copy of its shop, ask how far it is and download it. The order starts the
 * copying in the background and answers with an id, which the other two calls look up for the
 * member who asks.
 */
import { Hono } from 'hono';
import type { MemberCall, ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';
import { Snapshots, snapshotInfo } from './snapshots.ts';

/** The first copy of a shop for a new device: one file, whose download can be resumed. */
export function snapshotCalls({ database, background }: ServerContext): Hono<MemberCall> {
  // Shared by all three routes, because the later calls must find what the first one made.
  const snapshots = new Snapshots(database);
  return new Hono<MemberCall>()
    .post('/sync/snapshot', async (c) => {
      const snapshot = snapshots.make(c.get('member'));
      void background.add(snapshot.copy);
      return c.json(await snapshotInfo(snapshot));
    })
    .get('/sync/snapshot/:id', async (c) =>
      c.json(await snapshotInfo(snapshots.find(c.get('member'), c.req.param('id')))),
    )
    .get('/sync/snapshot/:id/download', async (c) => {
      const file = await snapshots.fileOf(c.get('member'), c.req.param('id'));
      // Only an open range such as "bytes=500-" is understood. Any other header, or none, gives 0
      // and so the whole file with status 200.
      const from = Number(/^bytes=(\d+)-$/.exec(c.req.header('range') ?? '')?.[1] ?? 0);
      // For a file of 1000 bytes, 1000 is refused, while 999 still gets the last byte as "bytes
      // 999-999/1000".
      if (from > 0 && from >= file.length) throw new Refusal(416, 'range_not_satisfiable');
      const headers = {
        'content-type': 'application/gzip',
        'content-length': String(file.length - from),
        ...(from > 0 && { 'content-range': `bytes ${from}-${file.length - 1}/${file.length}` }),
      };
      return c.body(new Uint8Array(file.subarray(from)), from > 0 ? 206 : 200, headers);
    });
}
