/*
 * Holds the vocabulary for describing a device at the counter: what is tested and with what
 * result, how it is unlocked, its condition and what comes with it. Each list pairs a code with
 * its French, English and Arabic texts, and the types follow from the lists. Rows can outlive a
 * change of these codes, as the old name kept among the conditions shows, so a code that is in use
 * should not simply be renamed or removed.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/**
 * Parts that fail separately have separate codes: a screen may show a picture and not react to
 * touch, and the earpiece may be silent while the loudspeaker works.
 */
export const functionalChecks = codes({
  touch: text('Tactile', 'Touch', 'اللمس'),
  display: text('Affichage', 'Display', 'الشاشة'),
  front_camera: text('Caméra avant', 'Front camera', 'الكاميرا الأمامية'),
  rear_camera: text('Caméra arrière', 'Rear camera', 'الكاميرا الخلفية'),
  microphone: text('Micro', 'Microphone', 'الميكروفون'),
  speaker: text('Haut-parleur', 'Speaker', 'مكبر الصوت'),
  earpiece: text('Écouteur interne', 'Earpiece', 'سماعة المكالمات'),
  charging: text('Charge', 'Charging', 'الشحن'),
  battery: text('Batterie', 'Battery', 'البطارية'),
  wifi: text('Wi-Fi', 'Wi-Fi', 'الواي فاي'),
  bluetooth: text('Bluetooth', 'Bluetooth', 'البلوتوث'),
  network: text('Réseau', 'Network', 'الشبكة'),
  buttons: text('Boutons', 'Buttons', 'الأزرار'),
  biometrics: text('Biométrie', 'Biometrics', 'البصمة والوجه'),
  vibration: text('Vibreur', 'Vibration', 'الاهتزاز'),
});

export type FunctionalCheck = CodeOf<typeof functionalChecks>;

/**
 * `not_tested` keeps a check that nobody could make apart from one that failed. Treating
 * everything except `ok` as a fault would mix up the two.
 */
export const checkResults = codes({
  ok: text('OK', 'OK', 'يعمل'),
  fail: text('En panne', 'Fails', 'لا يعمل'),
  not_tested: text('Non testé', 'Not tested', 'لم يُختبر'),
});

export type CheckResult = CodeOf<typeof checkResults>;

/** How a device is unlocked. */
export const secretTypes = codes(
  {
    pin: text('Code PIN', 'PIN', 'رمز PIN'),
    password: text('Mot de passe', 'Password', 'كلمة المرور'),
    pattern: text('Schéma', 'Pattern', 'النمط'),
  },
  'pin',
);

/**
 * Names only the kind of secret. The PIN, password or pattern itself is never one of these values.
 */
export type SecretType = CodeOf<typeof secretTypes>;

/** What can be noted about a device when it comes in. */
export const deviceConditions = codes({
  scratches: text('Rayures', 'Scratches', 'خدوش'),
  cracked_screen: text('Écran fissuré', 'Cracked screen', 'شاشة متشققة'),
  dent: text('Choc', 'Impact damage', 'أثر صدمة'),
  good: text('Bon état', 'Good condition', 'حالة جيدة'),
  back_cover_broken: text('Dos cassé', 'Broken back cover', 'الغطاء الخلفي مكسور'),
  bent_frame: text('Châssis tordu', 'Bent frame', 'الإطار ملتوٍ'),
  water_damage: text("Contact avec l'eau", 'Water damage', 'تعرّض للماء'),
  missing_buttons: text('Boutons manquants', 'Missing buttons', 'أزرار مفقودة'),
  no_power: text("Ne s'allume pas", 'No power', 'لا يشتغل'),
  rust: text('Rouille', 'Rust', 'صدأ'),
  worn_belt: text('Tapis ou courroie usé', 'Worn belt', 'بساط أو سير متآكل'),
  cracked_console: text('Console fissurée', 'Cracked console', 'لوحة التحكم متشققة'),
  broken_part: text('Pièce cassée', 'Broken part', 'قطعة مكسورة'),
  missing_part: text('Pièce manquante', 'Missing part', 'قطعة ناقصة'),
  dirty: text('Sale', 'Dirty', 'متّسخ'),
  noise: text('Bruit anormal', 'Abnormal noise', 'صوت غير طبيعي'),
  /** The former name of `dent`, found only in older rows. */
  shock: text('Choc', 'Impact damage', 'أثر صدمة'),
});

/**
 * Includes `shock`, so a `switch` or a record over all conditions must handle it too. It has the
 * same texts as `dent`: a choice that offers the whole list would show the same label twice.
 */
export type DeviceCondition = CodeOf<typeof deviceConditions>;

/** What is handed in with a device. */
export const accessories = codes({
  charger: text('Chargeur', 'Charger', 'الشاحن'),
  cable: text('Câble', 'Cable', 'الكابل'),
  case: text('Coque', 'Case', 'الغطاء الواقي'),
  sim: text('Carte SIM', 'SIM card', 'شريحة SIM'),
  memory_card: text('Carte mémoire', 'Memory card', 'بطاقة الذاكرة'),
  box: text('Boîte', 'Box', 'العلبة'),
  bag: text('Sac', 'Bag', 'الحقيبة'),
  stylus: text('Stylet', 'Stylus', 'القلم'),
  safety_key: text('Clé de sécurité', 'Safety key', 'مفتاح الأمان'),
  power_adapter: text('Adaptateur secteur', 'Power adapter', 'محوّل الكهرباء'),
  power_cord: text("Câble d'alimentation", 'Power cord', 'سلك الكهرباء'),
  remote: text('Télécommande', 'Remote control', 'جهاز التحكم عن بعد'),
  chest_strap: text('Ceinture cardio', 'Chest strap', 'حزام قياس النبض'),
  manual: text('Notice', 'User manual', 'دليل الاستخدام'),
});

/**
 * `case` is a protective cover here, not a repair as in the names of the repair codes.
 */
export type Accessory = CodeOf<typeof accessories>;
