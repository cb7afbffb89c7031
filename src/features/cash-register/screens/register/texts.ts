/*
 * Holds the wording of the register screen in French, English and Arabic, in that order, as values
 * that a component turns into one string with the function from useText. Names in braces such as
 * {time} or {amount} are filled in by the caller at that moment, so the three versions of a text
 * must carry the same names. Some texts stand in for data that is not there: notLoaded for a
 * register that could not be read, numberComes for a session whose number is still empty.
 */
import { text } from '#core/l10n/text.ts';

export { difference } from '#core/l10n/words.ts';

export const cashRegister = text('Caisse', 'Cash register', 'الصندوق');
/**
 * The title that UnreadRegister shows when reading has failed. It asks for another try, so it
 * belongs beside a retry control.
 */
export const notLoaded = text(
  "La caisse n'a pas pu être chargée. Réessayez.",
  'The register could not be loaded. Try again.',
  'تعذّر تحميل الصندوق. أعد المحاولة.',
);

export const nothingOpen = text('Aucune caisse ouverte', 'No register open', 'لا يوجد صندوق مفتوح');
export const countFirst = text(
  'Comptez le fond de caisse avant les premiers encaissements.',
  'Count the opening float before the first payment.',
  'عُدّ الرصيد الافتتاحي قبل أول تحصيل.',
);

export const openSince = text(
  'Caisse ouverte · {time} · {name}',
  'Register open · {time} · {name}',
  'الصندوق مفتوح · {time} · {name}',
);
/**
 * {time} and {name} describe the other open session, not the one on the screen. Filling in the
 * session being closed would tell staff that it clashes with itself.
 */
export const openedTwice = text(
  "La caisse a été ouverte deux fois, sur des appareils sans connexion : aussi le {time} par {name}. Clôturez d'abord cette session, l'autre s'affichera ensuite. Chacune compte son fond et ses espèces ; si c'est le même fond, dites-le dans la note.",
  'The register was opened twice, on devices without a connection: also on {time} by {name}. Close this session first, the other one shows next. Each counts its own float and cash; if it is the same float, say so in the note.',
  'فُتح الصندوق مرتين على أجهزة غير متصلة: أيضًا في {time} من طرف {name}. أقفل هذه الجلسة أولًا ثم تظهر الأخرى. يُحسب في كل جلسة رصيدها ونقدها؛ وإذا كان الرصيد نفسه فاذكر ذلك في الملاحظة.',
);
/**
 * Used where a session's number is an empty string. useSessionNumber returns it alone, and
 * useReportName joins it to zReport.
 */
export const numberComes = text(
  'Numéro attribué à la synchronisation',
  'Number assigned at sync',
  'يُمنح الرقم عند المزامنة',
);

export const countedCash = text('Espèces comptées', 'Counted cash', 'النقد المعدود');
export const counterExplained = text(
  'Compteur de coupures (optionnel) — ou saisissez le total directement.',
  'Denomination counter (optional) — or type the total directly.',
  'عدّاد الأوراق والقطع (اختياري) — أو أدخل الإجمالي مباشرة.',
);
/**
 * The denomination is part of the wording, so that the controls for two denominations do not read
 * alike.
 */
export const oneLess = text(
  'Une coupure de {value} en moins',
  'One {value} less',
  'إنقاص واحدة من فئة {value}',
);
export const oneMore = text(
  'Une coupure de {value} en plus',
  'One {value} more',
  'إضافة واحدة من فئة {value}',
);
export const countOf = text('Nombre de {value}', 'Count of {value}', 'عدد {value}');
export const countedTotal = text('Total compté', 'Counted total', 'الإجمالي المعدود');
/**
 * The gap can go either way. If another device took 500 and paid out 200 since {time}, the
 * expected amount is 300 too low, and a drawer that was counted correctly reads as 300 over.
 */
export const othersUnheard = text(
  "Pas de connexion depuis le {time} : les espèces que d'autres appareils ont encaissées ou sorties depuis manquent dans le montant attendu.",
  'No connection since {time}: cash that other devices have taken or paid out since is missing from the expected amount.',
  'لا اتصال منذ {time}: النقد الذي حصّلته الأجهزة الأخرى أو أخرجته منذ ذلك الحين غير محسوب في المبلغ المتوقع.',
);
export const closingNote = text('Note de clôture', 'Closing note', 'ملاحظة الإقفال');
export const closeTheRegister = text('Clôturer la caisse', 'Close the register', 'إقفال الصندوق');
export const closeItNow = text('Clôturer la caisse ?', 'Close the register?', 'إقفال الصندوق؟');
/**
 * Takes the same {amount} as closingLeavesCashOut, so the caller can choose between the two
 * without changing what it passes.
 */
export const closingExplained = text(
  "Espèces comptées : {amount}. La session sera clôturée ; un nouveau paiement en espèces demandera d'ouvrir une nouvelle session.",
  'Counted cash: {amount}. The session will be closed; a new cash payment will need a new session.',
  'النقد المعدود: {amount}. ستُقفل الجلسة، وأي دفعة نقدية جديدة تتطلب فتح جلسة جديدة.',
);

/** Shown in shops that also take cash without an open session. */
export const closingLeavesCashOut = text(
  'Espèces comptées : {amount}. La session sera clôturée ; les espèces encaissées sans caisse ouverte ne figureront dans aucun rapport Z.',
  'Counted cash: {amount}. The session will be closed; cash that is taken while no register is open will be in no Z report.',
  'النقد المعدود: {amount}. ستُقفل الجلسة، والنقد الذي يُحصَّل دون صندوق مفتوح لن يظهر في أي تقرير Z.',
);

/**
 * “Its” points back to the session, so this sentence has to follow one that names the session,
 * such as closingExplained.
 */
export const closingFixesExpenses = text(
  'Ses dépenses en espèces ({amount}) ne pourront plus être corrigées.',
  'Its cash expenses ({amount}) can no longer be corrected then.',
  'لن يكون بالإمكان تصحيح مصاريفها النقدية ({amount}) بعد ذلك.',
);

/**
 * A session may still lack its number when it is closed. An empty {number} would leave nothing
 * between the dash and the dot, so it needs words such as numberComes in its place.
 */
export const closed = text(
  'Caisse clôturée — {number} · écart {difference}',
  'Register closed — {number} · difference {difference}',
  'تم إقفال الصندوق — {number} · الفارق {difference}',
);
export const pastSessions = text('Sessions précédentes', 'Previous sessions', 'الجلسات السابقة');
export const noPastSession = text(
  'Aucune session clôturée.',
  'No closed session yet.',
  'لا توجد جلسات مُقفلة.',
);
/**
 * Names the report only while its number is missing. Once there is one, report is used instead,
 * because the number already brings the letter: “Report Z-000042”, not “Z report Z-000042”.
 */
export const zReport = text('Rapport Z', 'Z report', 'تقرير Z');
/** The number begins with the kind of report: Z-000042. */
export const report = text('Rapport {number}', 'Report {number}', 'تقرير {number}');
export const openedOn = text('Ouverte le', 'Opened on', 'فُتح في');
export const closedOn = text('Clôturée le', 'Closed on', 'أُقفل في');
export const pieces = text('Billets et pièces', 'Notes and coins', 'الأوراق والقطع النقدية');
