/*
 * Holds the wording about the seller of a used device, each text given in French, English and
 * Arabic, in that order. `idDocuments` maps each kind of ID to a phrase that fits the `{document}`
 * slot of `declaration`, so the two have to agree in case and grammar. `protectionNotice` says
 * what is recorded about the seller and for how long, and `dataErased` is the sentence for when
 * that time is over. Nothing is computed here: names in braces are slots for values given when the
 * text is shown.
 */
import type { SellerIdType } from '#core/codes/used-devices.ts';
import { type Text, text } from '#core/l10n/text.ts';

/** In lower case, for use inside a sentence. */
export const idDocuments: Readonly<Record<SellerIdType, Text>> = {
  national_id: text('carte nationale', 'national ID card', 'بطاقة التعريف الوطنية'),
  passport: text('passeport', 'passport', 'جواز السفر'),
  driving_licence: text('permis de conduire', 'driving licence', 'رخصة السياقة'),
  other: text("pièce d'identité", 'ID document', 'وثيقة هوية'),
};

/**
 * A slot has to be spelled the same in all three languages, since one set of values serves them
 * all: `{name}`, `{document}`, `{number}` and `{price}`. With `idDocuments.passport`, the English
 * text reads "holder of passport no. …", which is why those names carry no article or capital. The
 * five numbered points also match across the languages, so a change to one belongs in all three.
 */
export const declaration = text(
  "Je soussigné(e) {name}, identifié(e) par {document} n° {number}, déclare : (1) être le propriétaire légitime de l'appareil décrit ci-dessus ou être autorisé(e) par lui à le vendre ; (2) que cet appareil n'est ni volé, ni perdu, ni gagé, ni grevé d'un droit au profit d'un tiers ; (3) avoir supprimé, ou m'engager à supprimer, tout compte (iCloud, Google…) et tout verrouillage lié à l'appareil ; (4) être majeur(e) ; (5) que les informations ci-dessus sont exactes. Je reconnais avoir reçu la somme de {price}.",
  'I, the undersigned {name}, holder of {document} no. {number}, declare that: (1) I am the lawful owner of the device described above or am authorised by the owner to sell it; (2) the device is not stolen, lost, pledged or subject to any third-party right; (3) I have removed, or undertake to remove, every account (iCloud, Google…) and lock linked to the device; (4) I am of legal age; (5) the information above is accurate. I acknowledge receipt of {price}.',
  'أنا الموقّع(ة) أدناه {name}، حامل(ة) {document} رقم {number}، أصرّح بما يلي: (1) أنني المالك الشرعي للجهاز الموصوف أعلاه أو مخوَّل(ة) من مالكه ببيعه؛ (2) أن هذا الجهاز ليس مسروقًا ولا ضائعًا ولا مرهونًا ولا مثقلًا بأي حق لفائدة الغير؛ (3) أنني حذفت، أو أتعهد بحذف، كل حساب (iCloud، Google…) وكل قفل مرتبط بالجهاز؛ (4) أنني بالغ(ة) سن الرشد؛ (5) أن المعلومات أعلاه صحيحة. وأقرّ باستلامي مبلغ {price}.',
);

/**
 * `{shop}` occurs twice in each language, the second time as the contact for access and
 * correction. The word after `{months}` is fixed: English "months" does not suit 1, and the Arabic
 * form goes with numbers from 11 to 99. The list of recorded data is a statement to the seller, so
 * it has to change together with what is really stored.
 */
export const protectionNotice = text(
  "Protection des données (loi 18-07) : {shop} ({phone}) enregistre vos nom, téléphone, type et numéro de pièce d'identité, photo de la pièce et signature, afin de prouver l'origine de l'appareil acheté et de répondre aux réquisitions des autorités. Ces données sont conservées {months} mois puis effacées. Elles ne sont communiquées qu'aux autorités qui les demandent légalement, et sont hébergées de façon chiffrée chez notre prestataire informatique dans l'Union européenne. Vous pouvez demander l'accès à vos données et leur rectification auprès de {shop}. Sans pièce d'identité, l'achat ne peut pas avoir lieu.",
  'Data protection (Law 18-07): {shop} ({phone}) records your name, phone number, ID type and number, a photo of the ID and your signature, to prove where the purchased device came from and to answer requests from the authorities. This data is kept for {months} months, then erased. It is only disclosed to authorities that lawfully request it, and it is stored encrypted by our IT provider in the European Union. You may ask {shop} for access to your data and for its correction. Without an ID document the purchase cannot take place.',
  'حماية المعطيات الشخصية (القانون 18-07): يسجّل {shop} ({phone}) اسمكم ورقم هاتفكم ونوع ورقم وثيقة هويتكم وصورتها وتوقيعكم، وذلك لإثبات مصدر الجهاز المشترى والرد على تسخيرات السلطات. تُحفظ هذه المعطيات مدة {months} شهرًا ثم تُمحى. ولا تُبلَّغ إلا للسلطات التي تطلبها قانونًا، وهي مستضافة بشكل مشفّر لدى مزوّدنا التقني في الاتحاد الأوروبي. يمكنكم طلب الاطلاع على معطياتكم وتصحيحها لدى {shop}. لا يمكن إتمام الشراء دون تقديم وثيقة الهوية.',
);

/**
 * Has no slots, so it can be shown without any detail of the seller.
 */
export const dataErased = text(
  'Données du vendeur effacées à la fin de la durée de conservation.',
  'Seller data erased at the end of the retention period.',
  'مُحيت معطيات البائع عند انقضاء مدة الحفظ.',
);
