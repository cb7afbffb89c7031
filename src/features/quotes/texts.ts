/*
 * Holds the wording of quotes that is not tied to one screen, in French, English and Arabic, in
 * this order. The list, for example, uses `quotes` both as its title and as the label of its
 * count.
 */
import { text } from '#core/l10n/text.ts';

export const quotes = text('Devis', 'Quotes', 'عروض الأسعار');
export const newQuote = text('Nouveau devis', 'New quote', 'عرض سعر جديد');
export const validUntil = text("Valable jusqu'au", 'Valid until', 'صالح حتى');
/**
 * `{day}` is a placeholder, so it must be spelled the same in each language.
 */
export const validUntilDay = text("Valable jusqu'au {day}", 'Valid until {day}', 'صالح حتى {day}');
export const walkIn = text('Passage', 'Walk-in', 'زبون عابر');
export const noCustomer = text('Sans client', 'No customer', 'بدون زبون');

export const deviceType = text("Type d'appareil", 'Device type', 'نوع الجهاز');
export const reportedProblem = text('Problème signalé', 'Reported problem', 'العطل المُبلَّغ عنه');
export const proposedRepair = text('Réparation proposée', 'Proposed repair', 'الإصلاح المقترح');
export const labour = text("Main d'œuvre", 'Labor', 'اليد العاملة');
export const printedNote = text('Note (imprimée)', 'Note (printed)', 'ملاحظة (تُطبع)');
export const internalNote = text('Note interne', 'Internal note', 'ملاحظة داخلية');
