/*
 * Holds the wording for the detail screens of a part, each text given in French, English and
 * Arabic, in that order. The components import these texts and turn them into a string only at
 * render, through the function from useText. Names in braces are filled by the caller, so a
 * placeholder has to be spelled the same in all three languages and in the code that passes its
 * value. General words are taken from the shared word list.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export { repairs } from '#core/l10n/words.ts';

export const part = text('Pièce', 'Part', 'قطعة');

/**
 * TakeBackButton fills {cost} with the formatted unit cost of the movement. Its action text serves
 * twice, as the label of the icon button and as the confirming button of the question.
 */
export const takeBack = {
  action: text("Annuler l'entrée", 'Take back the stock in', 'إلغاء الإدخال'),
  keep: text("Garder l'entrée", 'Keep it', 'الإبقاء على الإدخال'),
  title: text('Annuler cette entrée ?', 'Take back this stock in?', 'إلغاء هذا الإدخال؟'),
  consequence: text(
    'Ses pièces sortent du stock, et leur prix de {cost} ne compte plus.',
    'Its pieces leave the stock, and their cost of {cost} no longer counts.',
    'تخرج قطعه من المخزون، ولا يُحتسب سعرها {cost} بعد ذلك.',
  ),
  done: text('Entrée annulée', 'Stock in taken back', 'إدخال ملغى'),
};
/**
 * The statistics text is also the label of the group of figures inside that tab.
 */
export const tabs = {
  movements: text('Mouvements', 'Movements', 'الحركات'),
  usage: text('Utilisation', 'Usage', 'الاستخدام'),
  statistics: text('Statistiques', 'Statistics', 'الإحصائيات'),
};

/**
 * The usage list picks its titles from here by key, so renaming a key means changing the column
 * definitions too.
 */
export const columns = {
  date: words.date,
  type: words.type,
  qty: text('Qté', 'Qty', 'الكمية'),
  repair: words.repair,
  user: text('Utilisateur', 'User', 'المستخدم'),
  customer: words.customer,
  status: words.status,
  state: text('État', 'State', 'حالة القطعة'),
};

export const stockAfter = text(
  'Stock après {quantity}',
  'Stock after {quantity}',
  'المخزون بعد الحركة {quantity}',
);
export const openRepair = text(
  'Ouvrir la réparation {reference}',
  'Open repair {reference}',
  'فتح الإصلاح {reference}',
);
export const noMovements = text(
  'Aucun mouvement pour cette pièce.',
  'No movements for this part.',
  'لا توجد حركات لهذه القطعة.',
);
export const movementsFailed = text(
  'Impossible de charger les mouvements.',
  'Could not load the movements.',
  'تعذّر تحميل الحركات.',
);
/**
 * For a list that loaded and turned out empty. A list that could not be loaded gets usageFailed
 * instead, so that a failure is not mistaken for an unused part.
 */
export const noUsage = text(
  "Aucune réparation n'utilise cette pièce.",
  'No repair uses this part.',
  'لا يوجد إصلاح يستخدم هذه القطعة.',
);
export const usageFailed = text(
  'Impossible de charger les réparations de cette pièce.',
  'Could not load the repairs of this part.',
  'تعذّر تحميل إصلاحات هذه القطعة.',
);

/**
 * The used and sold texts appear as tile labels, chart series and table titles, so a new wording
 * has to fit all of these. In ofMonth, 4 used and 2 sold in March 2025 read '03/2025: 4 used, 2
 * sold' in English.
 */
export const statistics = {
  used: text('Utilisées en réparation', 'Used in repairs', 'مستعملة في الإصلاح'),
  sold: text('Vendues au comptoir', 'Sold at the counter', 'مبيعة في المحل'),
  averageBuyPrice: text("Prix d'achat moyen", 'Average buy price', 'متوسط سعر الشراء'),
  averageSellPrice: text('Prix de vente moyen', 'Average sell price', 'متوسط سعر البيع'),
  stockOuts: text('Ruptures de stock', 'Stock-outs', 'حالات نفاد المخزون'),
  lastYear: text(
    'Utilisées et vendues, 12 derniers mois',
    'Used and sold, last 12 months',
    'المستعملة والمبيعة، آخر 12 شهرًا',
  ),
  chart: text('Graphique', 'Chart', 'رسم بياني'),
  table: text('Tableau', 'Table', 'جدول'),
  month: text('Mois', 'Month', 'الشهر'),
  nothing: text(
    'Aucune utilisation ni vente sur les 12 derniers mois.',
    'No use or sale in the last 12 months.',
    'لا استعمال ولا بيع خلال آخر 12 شهرًا.',
  ),
  failed: text(
    'Impossible de calculer les statistiques de cette pièce.',
    "Could not compute this part's statistics.",
    'تعذّر حساب إحصائيات هذه القطعة.',
  ),
  ofMonth: text(
    '{month} : {used} utilisées, {sold} vendues',
    '{month}: {used} used, {sold} sold',
    '{month}: {used} مستعملة، {sold} مبيعة',
  ),
};
