import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice, synchronise } from './shop-device.ts';
import { press } from './steps.ts';
import { takeIn } from './take-in.ts';

it.skipIf(!hasBrowser)(
  'tells the customer in two taps, and the technician that the repair is theirs',
  async () => {
    const server = await startShopServer({ folder: await testFolder(), port: 0 });
    onTestFinished(() => server.close());
    const phone = await newDevice(server.address, { width: 390 });
    await phone.context().route('https://wa.me/**', (route) => route.fulfill({ body: 'WhatsApp' }));
    const bench = await newDevice(server.address, { member: sampleStaff.technician });

    // Taken in, its customer is written to.
    await takeIn(phone);
    await press(phone, 'intake-success-send');
    const opening = phone.context().waitForEvent('page');
    await press(phone, 'send-whatsapp');
    const chat = await opening;
    const address = new URL(chat.url());
    // Behind another page, the app's would be drawn once a second. One that still loads may never close.
    await chat.waitForLoadState();
    await chat.close();
    expect(address.origin + address.pathname).toBe('https://wa.me/213779912837');
    expect([...address.searchParams.keys()]).toEqual(['text']);
    expect(address.searchParams.get('text')).toMatch(/Zoubida Aït-Kaci.*Galaxy A54/);
    await phone.getByTestId('send-message-sheet').waitFor({ state: 'detached' });

    // The owner gives it to the technician, who opens it from the bell.
    await press(phone, 'intake-success-open');
    // The page before has the same button.
    await phone.getByTestId('case-detail').waitFor();
    await press(phone, 'tvx_page.overflow');
    await press(phone, 'case-assign');
    await phone.getByText(sampleStaff.technician.name).click();
    await press(phone, 'case-assign-save');
    await phone.getByTestId('case-assign-save').waitFor({ state: 'detached' });
    await synchronise(phone);
    await bench.reload();
    await bench.getByTestId('notification-bell').click();
    await bench.getByText(/^Réparation \S+ assignée$/).click();
    await bench.getByTestId('case-detail').getByText('Galaxy A54').first().waitFor();
  },
);
