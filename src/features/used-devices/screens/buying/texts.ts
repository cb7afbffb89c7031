/*
 * Holds the wording of the screen for buying a device, in French, English and Arabic, in that
 * order. Names in braces are filled in by the component that shows the text, as in `t(texts.tips,
 * texts.imeiCode)`. Such a name has to be spelled the same in all three languages and match the
 * key that the component passes. Fields, warnings and error messages take their words from here.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { text } from '#core/l10n/text.ts';

/** The code that makes a phone show its IMEI. Isolated, so that it also reads from left to right in Arabic. */
export const imeiCode = { code: isolate('*#06#') };

export const title = text("Acheter un appareil d'occasion", 'Buy a used device', 'شراء جهاز مستعمل');
/**
 * The caller supplies {price} as text that is ready to show.
 */
export const buyAndPay = text('Acheter et payer {price}', 'Buy and pay {price}', 'شراء ودفع {price}');
export const notSaved = text(
  "L'achat n'a pas pu être enregistré.",
  'The purchase could not be saved.',
  'تعذّر تسجيل الشراء.',
);
/**
 * {code} comes from `imeiCode` above, as it does for `dial`, so the code is written in one place.
 */
export const tips = text(
  "Avant d'acheter : vérifiez la pièce d'identité du vendeur, l'IMEI ({code}) et que les comptes iCloud / Google sont supprimés. En cas de doute, n'achetez pas.",
  "Before buying: check the seller's ID, the IMEI ({code}) and that the iCloud / Google accounts are removed. When in doubt, do not buy.",
  'قبل الشراء: تحقّق من وثيقة هوية البائع ومن IMEI ({code}) ومن حذف حسابات iCloud / Google. عند الشك، لا تشترِ.',
);

export const brand = text('Marque', 'Brand', 'العلامة');
export const model = text('Modèle', 'Model', 'الطراز');
/**
 * Either of the two is enough, which is why neither field is marked as required in `DeviceFields`.
 */
export const makeMissing = text(
  'Indiquez la marque ou le modèle.',
  'Enter the brand or the model.',
  'أدخل العلامة أو الطراز.',
);
export const storage = text('Stockage', 'Storage', 'السعة');
export const color = text('Couleur', 'Colour', 'اللون');
export const condition = text('État', 'Condition', 'الحالة');
export const purchasePrice = text("Prix d'achat", 'Purchase price', 'سعر الشراء');
export const priceMissing = text("Indiquez un prix d'achat.", 'Enter a purchase price.', 'أدخل سعر الشراء.');
export const askingPrice = text('Prix de revente demandé', 'Asking resale price', 'سعر إعادة البيع المطلوب');
/**
 * Stands before the asking price less the purchase price, which can be negative.
 */
export const plannedMargin = text('Marge prévue', 'Planned margin', 'الهامش المتوقع');
/**
 * Shown below both amounts, directly above the component for a closed register.
 */
export const fromTheTill = text(
  "Payé en espèces, dépense « Rachat d'appareil d'occasion ».",
  'Paid in cash, as an expense “Used-device purchase”.',
  'يُدفع نقدًا، كمصروف «شراء جهاز مستعمل».',
);

export const dial = text(
  'Composez {code} sur le téléphone.',
  'Dial {code} on the phone.',
  'اطلب {code} على الهاتف.',
);
export const serialMissing = text(
  "Indiquez l'IMEI ou le numéro de série.",
  'Enter the IMEI or the serial number.',
  'أدخل IMEI أو الرقم التسلسلي.',
);
export const scanImei = text("Scanner l'IMEI", 'Scan the IMEI', 'مسح IMEI ضوئيًا');
/**
 * The last of an IMEI's 15 digits is a Luhn check digit. For 35693803564380 the sum is 61, so 9 is
 * needed to reach 70, and any other last digit is a typing mistake.
 */
export const mistypedImei = text(
  'IMEI invalide (chiffre de contrôle) : vérifiez la saisie.',
  'Invalid IMEI (check digit): check what you typed.',
  'IMEI غير صالح (رقم التحقق): تحقّق من الإدخال.',
);
/**
 * Both placeholders describe the earlier purchase, not the one being typed.
 */
export const boughtBefore = text(
  'Cet IMEI a déjà été acheté : {reference} le {date}.',
  'This IMEI was bought before: {reference} on {date}.',
  'تم شراء هذا IMEI من قبل: {reference} في {date}.',
);
/**
 * Here {reference} is that of the repair, unlike in `boughtBefore`. The banner has a stronger tone
 * than the other two, but it stays advice, as the text promises: `ImeiWarnings` only displays it.
 */
export const inRepair = text(
  "Appareil dans une réparation en cours. {reference} — c'est peut-être l'appareil d'un autre client : nous vous conseillons de ne pas l'acheter. N'empêche pas l'achat : vous décidez.",
  "Device in an open repair. {reference} — it may be another customer's device: we advise you not to buy it. It does not block the purchase: you decide.",
  'الجهاز في إصلاح جارٍ. {reference} — قد يكون جهاز زبون آخر: ننصحك بعدم شرائه. لا يمنع الشراء: القرار لك.',
);

export const noCustomer = text(
  "Pas un client : aucune fiche client n'est créée.",
  'Not a customer: no customer record is created.',
  'ليس زبونًا: لا تُنشأ أي بطاقة زبون.',
);
export const fullName = text('Nom complet', 'Full name', 'الاسم الكامل');
export const nameMissing = text(
  'Indiquez le nom complet du vendeur.',
  "Enter the seller's full name.",
  'أدخل الاسم الكامل للبائع.',
);
export const idType = text('Pièce', 'ID', 'الوثيقة');
export const idNumber = text('N° de la pièce', 'ID number', 'رقم الوثيقة');
/**
 * The 4 has to agree with the mask in `IdNumberField` and with `endOfIdNumber`, which both leave
 * four characters.
 */
export const idNumberHint = text(
  'Chiffré · seuls les 4 derniers caractères sont affichés.',
  'Encrypted · only the last 4 characters are shown.',
  'مشفّر · تُعرض آخر 4 خانات فقط.',
);
/**
 * The minimum is written out in each language, so changing it means editing all three.
 */
export const idNumberMissing = text(
  'Indiquez le numéro de la pièce (au moins 4 caractères).',
  'Enter the ID number (at least 4 characters).',
  'أدخل رقم الوثيقة (4 خانات على الأقل).',
);
export const idPhoto = text('Photo de la pièce', 'ID photo', 'صورة الوثيقة');
/**
 * Shown when `lacksPhoto` is set and the form reports no error of its own for the photo.
 */
export const idPhotoMissing = text(
  "Prenez la photo de la pièce d'identité du vendeur.",
  "Take a photo of the seller's ID document.",
  'التقط صورة وثيقة هوية البائع.',
);
/**
 * Carried by `UnreadablePhoto`, so it appears when the purchase is being saved and not when the
 * picture is taken.
 */
export const idPhotoUnreadable = text(
  'Cette photo est illisible. Prenez-en une autre.',
  'This photo cannot be read. Take another one.',
  'تعذّرت قراءة هذه الصورة. التقط صورة أخرى.',
);
/**
 * The seller's section has no field for any of these. Adding one would make this text untrue.
 */
export const askNoMore = text(
  'Ne demandez ni date de naissance, ni adresse, ni NIN : ils ne sont pas enregistrés.',
  'Do not ask for a date of birth, an address or the NIN: they are not recorded.',
  'لا تطلب تاريخ الميلاد ولا العنوان ولا رقم التعريف الوطني: لا تُسجَّل.',
);

/**
 * A title only. The sentence that the seller signs is another text of the same name, imported from
 * the slip texts.
 */
export const declaration = text('Déclaration et signature', 'Declaration and signature', 'التصريح والتوقيع');
/**
 * {words} is the declaration, already translated and filled in.
 */
export const quoted = text('« {words} »', '"{words}"', '«{words}»');
/**
 * Names both the field and the pad on which the seller signs.
 */
export const signature = text('Signature du vendeur', 'Seller signature', 'توقيع البائع');
export const signatureMissing = text(
  'La signature du vendeur est obligatoire.',
  "The seller's signature is required.",
  'توقيع البائع إلزامي.',
);
export const clearSignature = text('Effacer la signature', 'Clear the signature', 'مسح التوقيع');
/**
 * The age is part of the wording in all three languages, not a placeholder. The box it labels is
 * stored in the form as `isConfirmed`.
 */
export const isOfAge = text(
  'Le vendeur a lu et signé la déclaration et confirme être majeur(e) (19 ans ou plus).',
  'The seller read and signed the declaration and confirms being of age (19 or older).',
  'قرأ البائع التصريح ووقّعه ويؤكّد أنه بالغ سن الرشد (19 سنة أو أكثر).',
);
export const notConfirmed = text(
  'Cochez la confirmation de la déclaration signée.',
  'Tick the signed declaration confirmation.',
  'أكّد أن التصريح موقّع.',
);
/**
 * Closes the declaration step. The photo and signature it mentions are sealed in `savePurchase`
 * before the purchase is written, so a change to that order or to how papers are kept has to be
 * checked against this promise.
 */
export const keptHere = text(
  "Hors ligne, l'achat est enregistré sur l'appareil et envoyé à la prochaine synchronisation ; la photo et la signature restent chiffrées dans l'application jusqu'à leur envoi.",
  'Offline, the purchase is saved on the device and sent at the next sync; the photo and the signature stay encrypted in the app until they are sent.',
  'دون اتصال، يُسجَّل الشراء على الجهاز ويُرسل عند المزامنة التالية؛ وتبقى الصورة والتوقيع مشفّرين داخل التطبيق إلى غاية إرسالهما.',
);
