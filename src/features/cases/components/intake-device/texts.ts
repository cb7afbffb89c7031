import { text } from '#core/l10n/text.ts';

export const deviceNumber = text('Appareil {n}', 'Device {n}', 'الجهاز {n}');
export const removeDevice = text("Retirer l'appareil", 'Remove device', 'إزالة الجهاز');

export const category = text('Catégorie', 'Category', 'الفئة');
export const chooseCategory = text('Choisissez une catégorie', 'Choose a category', 'اختر فئة');

export const brand = text('Marque', 'Brand', 'العلامة التجارية');
export const model = text('Modèle', 'Model', 'الطراز');
export const color = text('Couleur', 'Color', 'اللون');

export const serial = text('IMEI / N° de série', 'IMEI / serial no.', 'IMEI / الرقم التسلسلي');
export const scanSerial = text(
  "Scanner l'IMEI / le n° de série",
  'Scan IMEI / serial no.',
  'مسح IMEI / الرقم التسلسلي ضوئيًا',
);
export const mistypedImei = text(
  'Cet IMEI semble invalide : vérifiez les chiffres.',
  'This IMEI looks invalid: check the digits.',
  'يبدو رقم IMEI غير صالح: تحقق من الأرقام.',
);

export const describeProblem = text('Décrivez la panne', 'Describe the problem', 'صف العطل');
export const problemMissing = text(
  'Indiquez la panne (choisissez une suggestion ou décrivez-la)',
  'Describe the fault (pick a suggestion or type it)',
  'حدّد العطل (اختر اقتراحًا أو صِفه)',
);
/** Offered where the shop has no list of its own. */
export const builtInProblems = [
  text('Écran cassé', 'Broken screen', 'الشاشة مكسورة'),
  text('Ne charge pas', 'Not charging', 'لا يشحن'),
  text('Batterie', 'Battery', 'البطارية'),
  text("Ne s'allume pas", "Won't turn on", 'لا يشتغل'),
  text('Problème réseau', 'Network problem', 'مشكل في الشبكة'),
  text('Caméra', 'Camera', 'الكاميرا'),
  text('Haut-parleur', 'Speaker', 'مكبّر الصوت'),
  text('Logiciel', 'Software', 'البرنامج'),
  text('Eau / oxydation', 'Water / oxidation', 'ماء / رطوبة'),
];

export const accessoriesLeft = text('Accessoires laissés', 'Accessories left', 'الملحقات المتروكة');
export const condition = text('État à la réception', 'Condition on receipt', 'الحالة عند الاستلام');
export const conditionNote = text("Note sur l'état", 'Condition note', 'ملاحظة عن الحالة');

export const takePhotos = text('Prendre des photos', 'Take photos', 'التقاط صور');
