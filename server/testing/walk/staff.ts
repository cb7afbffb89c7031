import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { inShop } from '../../in-shop.ts';
import { openSampleShop, sampleShop } from '../../sample/sample-shops.ts';
import { testShop } from '../test-shop.ts';

export const roles = ['owner', 'technician', 'cashier'] as const;

export type Role = (typeof roles)[number];

type Staff = Readonly<Record<Role, Container>>;

/** A shop whose members each have a device of their own. */
export async function openShop(): Promise<Staff> {
  const shop = await testShop();
  await openSampleShop(shop.context);
  await inShop(shop.context, sampleShop.id, async (writer) => {
    const partId = await writer.create(parts, {
      name: 'Écran',
      sku: 'E',
      buyPrice: 30_000,
      avgCost: 30_000,
      sellPrice: 60_000,
    });
    await writer.create(stockMovements, {
      partId,
      type: 'initial',
      qty: 100_000,
      unitCost: 30_000,
      occurredAt: writer.now,
    });
  });
  const devices = roles.map((role) => [role, shop.newDevice()] as const);
  for (const [role, device] of devices) await shop.signIn(device, role);
  await Promise.all(devices.map(([, device]) => device.read(syncEngineProvider).sync()));
  return Object.fromEntries(devices) as unknown as Staff;
}
