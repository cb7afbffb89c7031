/*
 * Draws made-up documents on different papers through `Paper`, in French, in Arabic with Arabic
 * digits, and bilingual. Tickets name a `roll` and so ask for the dots of a receipt printer, while
 * pages and labels leave it out and appear as PDF pages.
 */
import { defaultZone } from '#core/time/zone.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { itemLabel } from '#documents/cases/item-label.ts';
import { documentTexts } from '#documents/document-texts.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { someDocument, someLabel } from '../testing/some-document.ts';
import { Paper } from './paper.tsx';

const languages = [
  { language: 'fr' },
  { language: 'ar', arabicDigits: true },
  { language: 'fr', bilingual: true },
] as const;

export function Tickets() {
  return (['80mm', '58mm'] as const).map((size) => (
    <Sample key={size} name={`ticket of ${size}`}>
      {languages.map((language) => (
        <Paper key={JSON.stringify(language)} printable={someDocument({ ...language, size })} roll={size} />
      ))}
      <Paper printable={someDocument({ language: 'fr', size, lines: 1, isBare: true })} roll={size} />
    </Sample>
  ));
}

/**
 * The 80mm size is here as well as among the tickets. Without a `roll` it takes the PDF path, so
 * both renderings of that width can be compared.
 */
export function Pages() {
  return (['a4', 'a5', 'a6', '80mm'] as const).map((size) => (
    <Sample key={size} name={`PDF of ${size}`}>
      {languages.map((language) => (
        <Paper key={JSON.stringify(language)} printable={someDocument({ ...language, size })} />
      ))}
    </Sample>
  ));
}

const sizes: readonly DocumentSize[] = ['50x25', '40x30', '62x38', '40x20', 'custom'];

export function Labels() {
  const options = { bilingual: true, maskCustomerPhone: true, widthMm: 80, heightMm: 40 };
  const t = documentTexts({ language: 'fr', bilingual: true, arabicDigits: false, zone: defaultZone });
  // `itemIndex` is also the React key of the `Paper` below, so it must differ from the index in
  // `someLabel`.
  const arabic = {
    ...someLabel,
    customerFirstName: 'عبد الرحمن',
    deviceLabel: 'آيفون 15 برو ماكس · تيتانيوم',
    itemIndex: 2,
  };
  return (
    <Sample name="labels of each size">
      {[someLabel, arabic].map((data) => (
        <Paper
          key={data.itemIndex}
          printable={{
            reference: data.reference,
            labels: sizes.map((size) => itemLabel(data, size, options, t)),
          }}
        />
      ))}
    </Sample>
  );
}
