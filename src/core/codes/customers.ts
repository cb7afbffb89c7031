/*
 * Lists the kinds of customer, the labels of their phone numbers and the languages for writing to
 * them. The first two have their texts here, while the languages come from `languageNames`, so one
 * that is added there is also offered here.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { languageNames } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';

export const customerTypes = codes(
  {
    individual: text('Particulier', 'Individual', 'فرد'),
    business: text('Entreprise', 'Business', 'شركة'),
  },
  'individual',
);

export type CustomerType = CodeOf<typeof customerTypes>;

/**
 * `whatsapp` describes a number here. The contact channel with the same code is a separate list.
 */
export const phoneLabels = codes(
  {
    mobile: text('Mobile', 'Mobile', 'محمول'),
    home: text('Domicile', 'Home', 'المنزل'),
    work: text('Travail', 'Work', 'العمل'),
    whatsapp: text('WhatsApp', 'WhatsApp', 'WhatsApp'),
    other: text('Autre', 'Other', 'آخر'),
  },
  'mobile',
);

export type PhoneLabel = CodeOf<typeof phoneLabels>;

/** The languages in which a customer can be written to. */
export const smsLanguages = codes(languageNames, 'fr');
