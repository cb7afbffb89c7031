import { text } from '#core/l10n/text.ts';

export { name, notes, type } from '#core/l10n/words.ts';
export { address, city, companyName, email, merge, phones, smsLocale, tags, wilaya } from '../../texts.ts';

export const title = text('Fusionner les clients', 'Merge customers', 'دمج الزبائن');
export const pick = text('Choisir le doublon', 'Pick the duplicate', 'اختيار المكرر');
export const pickHint = text(
  "Nom ou numéro de l'autre fiche…",
  'Name or number of the other record…',
  'اسم أو رقم البطاقة الأخرى…',
);
export const twoCharacters = text(
  'Saisissez au moins 2 caractères.',
  'Type at least 2 characters.',
  'أدخل حرفين على الأقل.',
);
export const pickFirst = text(
  'Recherchez puis choisissez le client en double à fusionner.',
  'Search for and pick the duplicate customer to merge.',
  'ابحث ثم اختر الزبون المكرر لدمجه.',
);
export const searchFailed = text(
  'Recherche impossible pour le moment.',
  'Search is not available right now.',
  'تعذّر البحث حاليًا.',
);
export const nobodyFound = text(
  'Aucun autre client trouvé.',
  'No other customer found.',
  'لم يتم العثور على زبون آخر.',
);
export const toKeep = text('Client conservé', 'Customer to keep', 'الزبون المُحتفَظ به');
export const kept = text('Conservé', 'Kept', 'مُحتفَظ به');
export const archived = text('Archivé', 'Archived', 'سيُؤرشف');
export const change = text('Changer', 'Change', 'تغيير');
export const previewFailed = text(
  'Impossible de préparer la fusion.',
  'Could not prepare the merge.',
  'تعذّر تحضير الدمج.',
);
export const chooseValues = text(
  'Choisissez, pour chaque champ, la valeur à garder.',
  'For each field, choose the value to keep.',
  'اختر لكل حقل القيمة التي تريد الاحتفاظ بها.',
);
export const final = text(
  'Le doublon sera archivé. Cette action est irréversible.',
  'The duplicate will be archived. This cannot be undone.',
  'سيُؤرشف المكرر. لا يمكن التراجع عن هذا الإجراء.',
);
export const done = text('Clients fusionnés.', 'Customers merged.', 'تم دمج الزبونين.');
export const becomesVip = text(
  'Le doublon est VIP : le client conservé le deviendra.',
  'The duplicate is VIP: the kept customer will become VIP.',
  'المكرر VIP: سيصبح الزبون المُحتفَظ به VIP.',
);
export const consentLost = text(
  "Le doublon n'a pas accepté les offres : le consentement du client conservé sera retiré.",
  "The duplicate did not accept marketing: the kept customer's consent will be withdrawn.",
  'المكرر لم يقبل العروض: ستُسحب موافقة الزبون المُحتفَظ به.',
);
export const allPhonesKept = text(
  'Tous les numéros sont conservés.',
  'All numbers are kept.',
  'يُحتفظ بكل الأرقام.',
);
export const notesAppended = text(
  'Les notes du doublon sont ajoutées à la suite.',
  "The duplicate's notes are appended.",
  'تُضاف ملاحظات المكرر في النهاية.',
);
export const flags = text('Indicateurs', 'Flags', 'المؤشرات');
export const flagsKept = text(
  "Un indicateur présent d'un côté est conservé ; les motifs de liste noire sont réunis.",
  'A flag set on either side is kept; blacklist reasons are combined.',
  'يُحتفظ بأي مؤشر موجود لدى أحد الطرفين؛ وتُجمع أسباب القائمة السوداء.',
);
export const consent = text('Offres acceptées', 'Marketing consent', 'قبول العروض');
export const consentKept = text(
  'Conservé seulement si les deux clients ont accepté.',
  'Kept only if both customers accepted.',
  'يُحتفظ به فقط إذا وافق الزبونان معًا.',
);
export const failed = text(
  'Impossible de fusionner les clients.',
  'Could not merge the customers.',
  'تعذّر دمج الزبائن.',
);
export const tagsCombined = text('Tags réunis : {tags}', 'Tags combined: {tags}', 'دمج الوسوم: {tags}');
export const becomesBlacklisted = text(
  'Le doublon est sur liste noire ({reason}) : le client conservé le sera aussi.',
  'The duplicate is blacklisted ({reason}): the kept customer will be too.',
  'المكرر في القائمة السوداء ({reason}): سيُضاف الزبون المُحتفَظ به إليها أيضًا.',
);
export const becomesLate = text(
  'Le doublon paie en retard : le client conservé sera marqué « Paie en retard ».',
  'The duplicate pays late: the kept customer will be marked "Pays late".',
  'المكرر يتأخر في الدفع: سيُعلَّم الزبون المُحتفَظ به بـ «يتأخر في الدفع».',
);
