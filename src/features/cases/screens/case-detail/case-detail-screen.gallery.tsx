/*
 * Shows the page of a repair in the gallery, once for each sample detail and once each for
 * loading, failure and a missing repair. Every sample runs in its own app, where overrides replace
 * the providers with fixed data. The real screen is rendered on top of them, so the samples follow
 * its changes.
 */
import { permissions } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { caseSecretItemsProvider } from '#core/files/item-secrets/case-secret-items.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { type Live, override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { ModalHost } from '#core/ui/modal/modal-host.tsx';
import { caseBalanceProvider } from '#features/payments/data/index.ts';
import { caseCustomerProvider } from '../../data/detail/case-customer.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { caseItemPhotosProvider } from '../../data/detail/case-photos.ts';
import { casePendingSecretsProvider } from '../../data/detail/pending-secrets.ts';
import { someDetails } from '../../testing/some-details.ts';
import { CaseDetailScreen } from './case-detail-screen.tsx';

/**
 * Combines several marks in one customer: a main number flagged as wrong, a second one with
 * WhatsApp, a VIP and somebody who pays late.
 */
const customer = {
  phones: [
    { phone: '+213555123456', isPrimary: true, isWhatsapp: false, flaggedWrongNumberAt: 1 },
    { phone: '+213661987654', isPrimary: false, isWhatsapp: true },
  ],
  isVip: true,
  isBlacklisted: false,
  paysLate: true,
  closedCasesCount: 4,
};

/**
 * Draws a picture in place of a stored file, so the gallery needs no image files.
 */
async function drawPhoto(id: string) {
  const canvas = new OffscreenCanvas(800, 600);
  const context = canvas.getContext('2d')!;
  // The hue comes from the length of the id, which is why the photo ids below have different
  // lengths: '1' gives 90, '22' gives 180 and '333' gives 270.
  context.fillStyle = `hsl(${id.length * 90} 40% 60%)`;
  context.fillRect(0, 0, 800, 600);
  context.fillStyle = '#222';
  context.fillRect(300, 60, 200, 480);
  // The store hands out bytes, so the canvas is encoded as an image first and then unpacked.
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}

/**
 * Wraps a value the way a loaded provider presents it. The comma in `<T,>` keeps the type
 * parameter from being read as a JSX tag in a .tsx file.
 */
const data = <T,>(value: T) => ({ status: 'data', data: value });

/**
 * Only the detail differs between samples. The amounts have to agree with each other: 1 450 000
 * billed less 500 000 paid leaves 950 000, which the page shows as 34 % paid, rounded down from
 * 34.48. The member gets all the listed permissions, so none of them hides a part of the page.
 */
function repair(detail: Live<CaseDetail | undefined>) {
  return [
    override(caseDetailProvider, () => detail),
    override(caseCustomerProvider, () => data(customer)),
    override(caseBalanceProvider, () =>
      data({ billedTotal: 1_450_000, paidTotal: 500_000, givenUp: 0, balance: 950_000 }),
    ),
    override(caseItemPhotosProvider, () => data(new Map([['phone', ['1', '22', '333']]]))),
    override(caseSecretItemsProvider, () => data(new Map([['phone', 'phone']]))),
    override(casePendingSecretsProvider, () => data(new Map([['laptop', 'refused']]))),
    override(attachmentStoreProvider, () => ({ bytesFor: drawPhoto })),
    override(currentPermissionsProvider, () => new Set(permissions)),
  ];
}

export function CaseDetails() {
  // A missing repair is data that holds undefined, not an error, so it needs a sample apart from
  // 'failed'. The last number is the height of the screen. The details are built from the present
  // time, which keeps them from ageing.
  const samples: [name: string, detail: Live<CaseDetail | undefined>, height: number][] = [
    ...Object.entries(someDetails(Date.now())).map(([name, detail]): [string, Live<CaseDetail>, number] => [
      name,
      { status: 'data', data: detail },
      1400,
    ]),
    ['loading', { status: 'loading' }, 560],
    ['failed', { status: 'error', error: new Error() }, 400],
    ['not found', { status: 'data', data: undefined }, 400],
  ];
  // The page reads its place in the navigation from this context; here it is shown and can go
  // back.
  return (
    <PageContext value={{ canPop: true, isShown: () => true }}>
      {samples.map(([name, detail, height]) => (
        <Sample key={name} name={name} wide>
          <Screen height={height}>
            <SampleApp overrides={repair(detail)}>
              <CaseDetailScreen caseId="case" />
              <ModalHost />
            </SampleApp>
          </Screen>
        </Sample>
      ))}
    </PageContext>
  );
}
