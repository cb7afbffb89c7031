/*
 * Translates the names of tables and the kinds of change into words for the user. Both are looked
 * up by key: recordNames by a table's name, which may be missing, so callers need a fallback such
 * as the raw name, and changeNames by the kind of operation. Several tables may share a word where
 * the difference means nothing to the user.
 */
import type { Text } from '#core/l10n/text.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

/**
 * One word for both the count and its lines, so a problem with a single line is also presented as
 * the inventory count.
 */
const inventoryCount = text('Inventaire', 'Inventory count', 'الجرد');

/** The word for one record of each table. */
export const recordNames: Readonly<Record<string, Text | undefined>> = {
  device_categories: text("Catégorie d'appareil", 'Device category', 'فئة الجهاز'),
  common_problems: text('Panne courante', 'Common problem', 'عطل شائع'),
  labor_price_list: text("Tarif de main-d'œuvre", 'Labour price', 'سعر اليد العاملة'),
  part_categories: text('Catégorie de pièces', 'Part category', 'فئة القطع'),
  suppliers: text('Fournisseur', 'Supplier', 'مورّد'),
  parts: text('Pièce', 'Part', 'قطعة غيار'),
  message_templates: text('Modèle de message', 'Message template', 'قالب رسالة'),
  customers: text('Client', 'Customer', 'زبون'),
  customer_phones: text('Téléphone client', 'Customer phone', 'هاتف الزبون'),
  cases: text('Réparation', 'Repair', 'إصلاح'),
  case_cycles: text('Cycle de réparation', 'Repair cycle', 'دورة الإصلاح'),
  case_items: text('Appareil de la réparation', 'Repair device', 'جهاز الإصلاح'),
  item_secrets: text('Code de déverrouillage', 'Unlock code', 'رمز فتح القفل'),
  case_contacts: text('Contact client', 'Customer contact', 'تواصل مع الزبون'),
  quote_versions: text('Devis', 'Quote', 'عرض سعر'),
  case_parts: text('Pièce de la réparation', 'Repair part', 'قطعة الإصلاح'),
  stock_movements: text('Mouvement de stock', 'Stock movement', 'حركة المخزون'),
  inventory_counts: inventoryCount,
  inventory_count_lines: inventoryCount,
  case_notes: words.note,
  attachments: text('Photo ou document', 'Photo or document', 'صورة أو مستند'),
  cash_sessions: text('Session de caisse', 'Cash session', 'جلسة الصندوق'),
  payments: text('Paiement', 'Payment', 'دفعة'),
  payment_allocations: text('Affectation de paiement', 'Payment allocation', 'تخصيص الدفعة'),
  expenses: text('Dépense', 'Expense', 'مصروف'),
  messages: text('Message', 'Message', 'رسالة'),
  sales: text('Vente', 'Sale', 'بيع'),
  used_devices: text("Appareil d'occasion", 'Used device', 'جهاز مستعمل'),
  quotes: text('Devis', 'Quote', 'عرض سعر'),
};

/**
 * The keys match the `op` of an operation in the outbox. A 'transition' has its own word, because
 * it moves a record to another status rather than editing its fields. UnsavedRecordCard uses only
 * `delete` and `update`.
 */
export const changeNames = {
  create: text('Création', 'Created', 'إنشاء'),
  delete: text('Suppression', 'Deleted', 'حذف'),
  transition: text('Changement de statut', 'Status change', 'تغيير الحالة'),
  update: text('Modification', 'Edited', 'تعديل'),
};
