/*
 * Puts together what a device's page shows about its seller: name, phone, document number and
 * papers. The values come from the device that is passed in, while the full number and the papers
 * are fetched by the two child components, which need only the device's id. A device without
 * seller data shows no section at all.
 */
import { mdiLockOutline } from '@mdi/js';
import { sellerIdTypes } from '#core/codes/used-devices.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { name, phone } from '#core/l10n/words.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { maskedIdNumber } from '../../components/seller-summary.ts';
import type { UsedDevice } from '../../data/stock/used-device.ts';
import { seller as sellerLabel } from '../../texts.ts';
import { SellerDocuments } from './seller-documents.tsx';
import { SellerIdReveal } from './seller-id-reveal.tsx';
import * as texts from './texts.ts';

/** The seller of a device, for members who may see sellers. */
export function SellerSection({ device }: { device: UsedDevice }) {
  const t = useText();
  const format = useFormats();
  const { id, seller, sellerDataPurgedAt } = device;
  // Leaves out the whole section, and with it the children that would ask for the papers and the
  // number.
  if (!seller) return null;
  const { sellerName, sellerPhone, sellerIdType, idNumberEnd } = seller;
  const document = sellerIdType && t(sellerIdTypes.labels[sellerIdType]);
  // Joins the kind of document and the masked end of its number with a space. Either may be
  // absent: with only the kind known, that label stands alone, and with neither the text is ''.
  const hidden = [document, idNumberEnd && isolate(maskedIdNumber(idNumberEnd))].filter(Boolean).join(' ');
  // Once the seller's data has been purged, the section is given the text with the date for its
  // empty state. Without a purge date, that property is false.
  return (
    <Section
      title={t(sellerLabel)}
      end={<Icon path={mdiLockOutline} size={20} />}
      empty={sellerDataPurgedAt !== null && t(texts.erasedOn, { date: format.date(sellerDataPurgedAt) })}
      testId="used-device-section-seller"
    >
      <Stack gap={4}>
        <div>
          <LabelValueRow label={t(name)} value={sellerName} />
          <LabelValueRow label={t(phone)} value={sellerPhone && format.phone(sellerPhone)} />
          <SellerIdReveal usedDeviceId={id} hidden={hidden} />
        </div>
        <SellerDocuments usedDeviceId={id} />
      </Stack>
    </Section>
  );
}
