/*
 * Shows one used device with its state, its money, its seller and what can be done with it. The
 * outer screen watches the device by its id and covers loading, failure and absence; once there is
 * data, it passes the device down to the layout and its sections. Actions come from one shared
 * set, and each place on the page asks for the ones it wants to show. The money section also looks
 * up the sale of the device, so that it can lead there.
 */
import { mdiCellphoneOff, mdiGavel, mdiReceiptTextOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { note as noteLabel } from '#core/l10n/words.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { FunctionalChecksSummary } from '#features/cases/index.ts';
import { salesEnabledSetting } from '#features/sales/data/index.ts';
import { salePath } from '#features/sales/index.ts';
import { conditionWords } from '../../components/condition-words.ts';
import { UsedDeviceStatusBadge } from '../../components/used-device-status-badge.tsx';
import {
  formatImei,
  saleOfDeviceProvider,
  type UsedDevice,
  usedDeviceLabel,
  usedDeviceProvider,
} from '../../data/stock/used-device.ts';
import { usedDevicesPath } from '../../paths.ts';
import {
  askingPrice,
  boughtFor,
  boughtOn,
  device as deviceLabel,
  notLoaded,
  serial,
  usedDevices,
} from '../../texts.ts';
import { usedDeviceActions } from '../used-device-actions.ts';
import { SellerSection } from './seller-section.tsx';
import * as texts from './texts.ts';

/**
 * Data decides first: as soon as there is a device, it is shown. Otherwise the same provider goes
 * to NoDataView, which has a view for loading, one for failure with a retry, and one for a device
 * that does not exist.
 */
export function UsedDeviceDetailScreen({ id }: { id: string }) {
  const t = useText();
  const device = useWatch(usedDeviceProvider(id)).data;
  if (device) return <Device device={device} />;
  return (
    <Page title={t(usedDevices)}>
      <NoDataView
        of={usedDeviceProvider(id)}
        skeleton={{ variant: 'detail', count: 3, testId: 'used-device-loading' }}
        failed={{
          detail: t(notLoaded),
          retryTestId: 'used-device-load-retry',
          testId: 'used-device-load-error',
        }}
        missing={
          <StateView icon={mdiCellphoneOff} title={t(texts.notFound)} testId="used-device-not-found" />
        }
      />
    </Page>
  );
}

// Names the sale as well, although only MoneySection, further down, watches it.
UsedDeviceDetailScreen.reads = ({ id }: { id: string }) => [usedDeviceProvider(id), saleOfDeviceProvider(id)];

/**
 * Spreads the device's actions over three places: one as the next step, some beside the title and
 * the rest in the overflow. Each action is requested in one place, so none appears twice.
 */
function Device({ device }: { device: UsedDevice }) {
  const t = useText();
  const navigator = useNavigator();
  const offer = useRecordActions(usedDeviceActions);
  // When sales are switched off, the sell action is passed as false instead of a test id, so the
  // page does not ask for it.
  const hasCounter = useWatch(salesEnabledSetting);
  const { reference, status } = device;
  // The next step has room for one action, so the first of those on offer is taken. If none is on
  // offer, the index gives undefined and the place stays empty.
  return (
    <DetailLayout
      title={reference}
      breadcrumbs={[{ label: t(usedDevices), onPress: () => navigator.go(usedDevicesPath) }]}
      chips={<UsedDeviceStatusBadge status={status} testId="used-device-status" />}
      lead={usedDeviceLabel(device)}
      headerFooter={
        status === 'seized' && (
          <Banner tone="danger" icon={mdiGavel} message={t(texts.seizedNotice)} testId="used-device-seized" />
        )
      }
      nextStep={
        offer(device, {
          release: 'used-device-action-release',
          sell: hasCounter && 'used-device-action-sell',
        })[0]
      }
      actions={offer(device, {
        returnToSeller: { testId: 'used-device-action-returnToSeller', pinned: true },
        slip: 'purchase-slip',
      })}
      overflow={offer(device, {
        writeOff: 'used-device-action-writeOff',
        seize: 'used-device-action-seize',
      })}
      side={
        <>
          <MoneySection device={device} />
          <SellerSection device={device} />
        </>
      }
      testId="used-device-detail"
    >
      <DeviceSection device={device} />
    </DetailLayout>
  );
}

/**
 * Shows what was recorded about the device itself, with the functional checks from its intake
 * below.
 */
function DeviceSection({ device }: { device: UsedDevice }) {
  const t = useText();
  // The rows differ when a value is empty: the serial number keeps its row, while the note leaves
  // its row out. Several words for the condition are joined with ' · '.
  const { serialImei, condition, note, checks } = device;
  return (
    <Section title={t(deviceLabel)} testId="used-device-section-device">
      <Stack>
        <div>
          <LabelValueRow label={t(serial)} value={serialImei && isolate(formatImei(serialImei))} />
          <LabelValueRow label={t(texts.condition)} value={conditionWords(t, condition).join(' · ')} />
          {note && <LabelValueRow label={t(noteLabel)} value={note} />}
        </div>
        <FunctionalChecksSummary intakeValues={checks} />
      </Stack>
    </Section>
  );
}

/**
 * Shows the prices and the date of purchase, with a single action in the heading.
 */
function MoneySection({ device }: { device: UsedDevice }) {
  const t = useText();
  const offer = useRecordActions(usedDeviceActions);
  const wayTo = useWayTo();
  // Undefined as long as no sale is known, whether it is still loading or there is none.
  const saleId = useWatch(saleOfDeviceProvider(device.id)).data;
  // The result serves as the press handler. If it is falsy, for want of a sale or of a way to it,
  // there is no button to view the sale.
  const toSale = saleId !== undefined && wayTo(salePath(saleId));
  // Who brings back a phone gets their money back there.
  const viewSale = toSale && {
    label: t(texts.viewSale),
    icon: mdiReceiptTextOutline,
    onPress: toSale,
    testId: 'used-device-sale',
  };
  // The buying price needs this permission, and a price of 0 is left out even for those who have
  // it.
  const seesCosts = useWatch(currentPermissionsProvider).has('parts.view_buy_price');
  // The asking price is renamed because askingPrice is already the imported label.
  const { purchasePrice, askingPrice: asked, purchasedAt } = device;
  // Editing the price comes first, and the link to the sale takes the place only when editing is
  // not on offer. An asking price of null leaves its fact without an amount, but 0 is shown, since
  // the test is against null.
  return (
    <Section
      title={t(texts.money)}
      action={offer(device, { editPrice: 'used-device-price-edit' })[0] ?? viewSale}
      testId="used-device-section-money"
    >
      <Facts>
        {seesCosts && purchasePrice !== 0 && (
          <Fact label={t(boughtFor)}>
            <MoneyText amount={purchasePrice} />
          </Fact>
        )}
        <Fact label={t(askingPrice)}>{asked !== null && <MoneyText amount={asked} />}</Fact>
        <Fact label={t(boughtOn)}>
          <Formatted as="date" value={purchasedAt} />
        </Fact>
      </Facts>
    </Section>
  );
}
