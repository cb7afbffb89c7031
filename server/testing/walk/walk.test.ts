import { expect, it } from 'vitest';
import { isClosedStatus } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { caseDetailProvider } from '#features/cases/data/detail/case-detail.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { casePath } from '#features/cases/paths.ts';
import { Random } from '../../sample/random.ts';
import { testShop } from '../test-shop.ts';
import { Curiosity } from './curiosity.ts';
import { takeStep } from './take-step.ts';

async function takeIn(device: Container, problems: readonly string[]): Promise<string> {
  const id = newId();
  const customer = { name: 'Amel', phone: `+2135${id.replace(/\D/g, '').slice(-8)}` };
  const intake = {
    id,
    customer,
    devices: problems.map((problem) => ({ problem })),
    priority: 'normal',
  } as const;
  const circumstances = { currency: 'DZD', isOffline: false } as const;
  await device.read(syncWriterProvider).transaction(saveIntake, intake, circumstances);
  return id;
}

it('leads each repair to its end by the main button, whatever was found and answered', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  await device.read(syncEngineProvider).sync();
  const curiosity = new Curiosity(new Random(1));
  for (let repairs = 0; repairs < 25; repairs++) {
    const id = await takeIn(device, ['Écran', 'Batterie']);
    const path: string[] = [];
    for (let isOpen = true; isOpen; ) {
      const { choices, faults } = await takeStep(device, casePath(id), { curiosity, buttons: /^case-next$/ });
      path.push(choices.join(' > '));
      expect(faults, path.join('; ')).toEqual([]);
      isOpen = choices.length > 0;
    }
    const { status } = (await device.load(caseDetailProvider(id)))!.summary;
    expect(isClosedStatus(status), path.join('; ')).toBe(true);
  }
});
