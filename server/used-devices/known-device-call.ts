import { Hono } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { findByImei } from '#features/used-devices/data/index.ts';
import { requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';

/** Tells what any branch of the shop knows of a device that is offered to one of them. */
export function knownDeviceCall({ database }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().post('/used-devices/known', async (c) => {
    const member = c.get('member');
    requireRights(member, 'used_devices.manage');
    const imei = required(await jsonBody(c), 'imei', 'text');
    return c.json({ data: (await findByImei(database, member, imei)) ?? {} });
  });
}
