/*
 * Makes the server refuse a changed repair and a file, and checks who gets to see that and how it
 * is settled. Two devices, bench and counter, set up the conflict without a page being clicked;
 * the counter's data lies in a folder that a second run of the app opens again. The browser then
 * goes from the owner to the cashier and back, and the owner settles both items until list and
 * banner are gone.
 */
import { expect, it } from 'vitest';
import { deviceOverrides } from '#app/start/device-overrides.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { openPage, testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser, openInBrowser, runApp, stop } from './run-app.ts';
import { lock, signIn } from './sign-in.ts';
import { open } from './steps.ts';

it.skipIf(!hasBrowser)(
  'shows what the server refused to those who may settle it, until somebody has',
  async () => {
    const shop = await testShop();
    const folder = await testFolder();
    const first = await runApp(folder, shop.address);
    const counter = new Container(deviceOverrides(await openPage(first)));
    const bench = shop.newDevice();
    const sync = async () => {
      // The bench comes first: its new repair has to be on the server before the counter can get
      // it, and later its deletion has to be there before the counter's changes arrive.
      for (const app of [bench, counter]) await app.read(syncEngineProvider).requestSync();
    };
    await shop.signIn(counter, 'owner');
    await shop.signIn(bench, 'owner');
    const id = await bench.read(syncWriterProvider).transaction(async (tx) =>
      tx.create(cases, {
        customerId: await tx.create(customers, { name: 'Yasmine' }),
        reference: 'MNT-000001',
        trackingToken: 'token',
        currency: 'DZD',
        receivedAt: 1,
        statusChangedAt: 1,
      }),
    );
    await sync();
    // Neither side hears of the other until the next sync, so the counter still has the repair and
    // can change it.
    await bench.read(syncWriterProvider).delete(cases, id);
    await counter.read(syncWriterProvider).transaction(async (tx) => {
      await tx.transition(cases, id, 'inspected');
      await tx.create(caseNotes, { caseId: id, body: 'Fragile' });
    });
    const purpose = { attachableType: 'case', attachableId: id, kind: 'signature_pickup' } as const;
    // A single byte of plain text in place of a picture, which is a type that the server refuses.
    const unreadable = { bytes: new Uint8Array([1]), mime: 'text/plain' };
    await counter.read(attachmentStoreProvider).saveImage(purpose, unreadable);
    await sync();
    // Both engines stop before the app does, so nothing syncs while it shuts down.
    for (const app of [bench, counter]) await app.read(syncEngineProvider).stop();
    await stop(first.process, 'SIGTERM');

    const page = await openInBrowser((await runApp(folder, shop.address)).address);
    // The status and the note belong to the same repair and count as one item; the refused file is
    // the second.
    const banner = page.getByText("2 éléments n'ont pas pu être synchronisés.");
    await banner.waitFor();

    // Whoever has the device for a while and moves no repairs has nothing to settle.
    await lock(page);
    await page.getByTestId('auth.lock.other_account').click();
    await signIn(page, sampleStaff.cashier);
    await open(page, '/sync/issues');
    await page.getByTestId('sync-issues-empty').waitFor();
    // isVisible does not wait, so the empty list has to be there first.
    expect(await banner.isVisible()).toBe(false);
    await lock(page);
    await page.getByTestId(`auth.lock.user.${sampleStaff.owner.id}`).click();
    await page.keyboard.type(sampleStaff.owner.pin);
    await page.getByTestId('auth.lock.ok').click();

    await banner.waitFor();
    await page.getByTestId('shell.sync').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Voir les problèmes de synchro' }).click();
    await page.getByText('Réparation MNT-000001').waitFor();
    await page.getByText('Cet élément a été supprimé sur un autre appareil.').waitFor();
    // Keeping the server's version means that the repair stays deleted, and the counter's status
    // goes with its note.
    await page.getByRole('button', { name: 'Garder la version du serveur' }).click();
    // The note would be lost.
    await page.getByRole('dialog').getByRole('button', { name: 'Abandonner' }).click();
    await page.getByText('Problème réglé').waitFor();
    await page.getByText("Le serveur n'accepte pas ce type de fichier.").waitFor();
    // Another try sends the same file, so it is deleted in the end to settle the matter.
    await page.getByRole('button', { name: 'Réessayer' }).click();
    await page.getByRole('button', { name: 'Supprimer' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Supprimer' }).click();
    await page.getByTestId('sync-issues-empty').waitFor();
    await banner.waitFor({ state: 'detached' });
  },
);
