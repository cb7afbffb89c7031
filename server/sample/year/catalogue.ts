/*
 * Holds the fixed data from which the sample year is drawn: device categories and models, their
 * parts, faults, accessories, suppliers and notes. The keys of `categories` and `modelParts`
 * become types, so a model or a fault can only refer to a category or part that exists here.
 * Weights are relative within their list and need not add up to a round number. Changing a weight
 * or the order of a list changes what the same seed picks.
 */
import { type Text, text } from '#core/l10n/text.ts';

// What customers of a repair shop in Algiers bring, common faults, and prices in dinars.

/** The warranty in days, as the default conditions on receipts state it. */
export const usualWarrantyDays = 30;

/**
 * A key added here also becomes a valid `CategoryKey`. It then needs at least one entry in
 * `problems`, or there would be no fault to choose for its devices.
 */
export const categories = {
  phone: { name: text('Téléphone', 'Phone', 'هاتف'), icon: 'phone', diagnosisFee: 500 },
  tablet: {
    name: text('Tablette', 'Tablet', 'جهاز لوحي'),
    icon: 'tablet',
    diagnosisFee: 500,
  },
  laptop: {
    name: text('Ordinateur portable', 'Laptop', 'حاسوب محمول'),
    icon: 'laptop',
    diagnosisFee: 1000,
  },
  console: {
    name: text('Console de jeux', 'Game console', 'جهاز ألعاب'),
    icon: 'console',
    diagnosisFee: 1000,
  },
} as const;

export type CategoryKey = keyof typeof categories;

export interface DeviceModel {
  /**
   * Also the key under which `addBoughtDevices` looks up the id of the category in the shop.
   */
  readonly category: CategoryKey;
  readonly brand: string;
  readonly model: string;
  /** How often it is brought in, relative to the others. */
  readonly weight: number;
  /** The price of its screen. The prices of other parts follow from it. */
  readonly screen: number;
}

/**
 * Weight and screen price are both plain numbers, so the compiler does not notice if they are
 * swapped: the weight comes first.
 */
const model = (category: CategoryKey, brand: string, name: string, weight: number, screen: number) => ({
  category,
  brand,
  weight,
  screen,
  model: name,
});

/**
 * The weights add up to 94, so `pickWeighted` returns the first model in about 9 of 94 draws and
 * the last in 1 of 94.
 */
export const deviceModels: readonly DeviceModel[] = [
  model('phone', 'Samsung', 'Galaxy A12', 9, 4500),
  model('phone', 'Samsung', 'Galaxy A52', 7, 9500),
  model('phone', 'Samsung', 'Galaxy S21', 4, 21_000),
  model('phone', 'Apple', 'iPhone 8', 4, 5000),
  model('phone', 'Apple', 'iPhone XR', 6, 8500),
  model('phone', 'Apple', 'iPhone 11', 8, 9500),
  model('phone', 'Apple', 'iPhone 13', 5, 24_000),
  model('phone', 'Xiaomi', 'Redmi 9A', 8, 3800),
  model('phone', 'Xiaomi', 'Redmi Note 10', 8, 5800),
  model('phone', 'Oppo', 'A54', 5, 4800),
  model('phone', 'Realme', 'C21', 4, 4200),
  model('phone', 'Huawei', 'P30 Lite', 4, 5200),
  model('phone', 'Condor', 'Allure M3', 3, 3500),
  model('tablet', 'Samsung', 'Galaxy Tab A7', 3, 8500),
  model('tablet', 'Apple', 'iPad 9', 2, 14_000),
  model('laptop', 'HP', '250 G8', 4, 13_000),
  model('laptop', 'Lenovo', 'IdeaPad 3', 4, 13_500),
  model('laptop', 'Dell', 'Latitude 5490', 2, 15_000),
  model('console', 'Sony', 'PlayStation 4', 3, 6500),
  model('console', 'Sony', 'PlayStation 5', 1, 12_000),
];

/** The parts that are stocked for each model. Their prices are a fraction of the screen's, but at least the minimum. */
export const modelParts = {
  screen: { name: 'Écran', sku: 'ECR', share: 1, least: 0 },
  battery: { name: 'Batterie', sku: 'BAT', share: 0.22, least: 1500 },
  charging: { name: 'Connecteur de charge', sku: 'CHG', share: 0.08, least: 700 },
} as const;

/**
 * Lets a fault name only a part that is stocked for the models. For a screen of 4500, the
 * battery's share is 990, so its minimum of 1500 applies; for a screen of 24,000 it is 5280.
 */
export type PartKey = keyof typeof modelParts;

export interface Problem {
  /**
   * Given in French, English and Arabic, in that order. The diagnosis and the repair are plain
   * French text.
   */
  readonly label: Text;
  readonly weight: number;
  /**
   * The categories on which this fault can occur. A fault must not be combined with others, such
   * as a broken screen with a console.
   */
  readonly of: readonly CategoryKey[];
  readonly diagnosis: string;
  readonly repair: string;
  /**
   * In dinars, like the screen price of a model.
   */
  readonly labor: number;
  /**
   * Left out when the repair uses none of the stocked parts, as when water damage is cleaned.
   */
  readonly part?: PartKey;
  /** How often the device cannot be repaired. */
  readonly hopeless?: number;
}

/**
 * `as const` keeps the literal names. Without it these would be lists of any strings, which `of`
 * does not accept.
 */
const handheld = ['phone', 'tablet'] as const;
const computers = ['laptop', 'console'] as const;

/**
 * Weights matter only among the faults that fit the device. Those for a console weigh 10, 9 and 7,
 * so drawing from these alone gives a dead console in 10 of 26 cases, about 38 %. The faults that
 * need a part are limited to phones, tablets and laptops, and none of them has a `hopeless` share,
 * which is a fraction from 0 to 1 and not a weight.
 */
export const problems: readonly Problem[] = [
  {
    label: text('Écran cassé', 'Broken screen', 'شاشة مكسورة'),
    weight: 30,
    of: [...handheld, 'laptop'],
    labor: 1500,
    part: 'screen',
    diagnosis: 'Dalle fissurée, tactile sans réponse en haut',
    repair: "Remplacement de l'écran",
  },
  {
    label: text('Batterie faible', 'Weak battery', 'بطارية ضعيفة'),
    weight: 18,
    of: [...handheld, 'laptop'],
    labor: 1000,
    part: 'battery',
    diagnosis: 'Batterie à moins de 70 % de sa capacité',
    repair: 'Remplacement de la batterie',
  },
  {
    label: text('Ne charge plus', 'Does not charge', 'لا يشحن'),
    weight: 15,
    of: [...handheld, 'laptop'],
    labor: 1500,
    part: 'charging',
    diagnosis: 'Connecteur oxydé, contacts usés',
    repair: 'Remplacement du connecteur de charge',
  },
  {
    label: text("Tombé dans l'eau", 'Fell into water', 'سقط في الماء'),
    weight: 7,
    of: handheld,
    labor: 3500,
    hopeless: 0.35,
    diagnosis: 'Traces de corrosion sur la carte mère',
    repair: 'Désoxydation de la carte mère',
  },
  {
    label: text("Ne s'allume plus", 'Does not switch on', 'لا يشتغل'),
    weight: 10,
    of: [...handheld, ...computers],
    labor: 4500,
    hopeless: 0.3,
    diagnosis: "Court-circuit sur la ligne d'alimentation",
    repair: 'Réparation de la carte mère',
  },
  {
    label: text('Bloqué, compte oublié', 'Locked, account forgotten', 'مقفل، نسيان الحساب'),
    weight: 6,
    of: handheld,
    labor: 2000,
    diagnosis: "Appareil verrouillé, facture d'achat présentée",
    repair: 'Réinitialisation et mise à jour',
  },
  {
    label: text('Haut-parleur ou micro', 'Speaker or microphone', 'مكبر الصوت أو الميكروفون'),
    weight: 7,
    of: handheld,
    labor: 1800,
    diagnosis: 'Haut-parleur encrassé, membrane percée',
    repair: 'Remplacement du haut-parleur',
  },
  {
    label: text('Lent, à réinstaller', 'Slow, to be reinstalled', 'بطيء، إعادة تثبيت'),
    weight: 12,
    of: ['laptop'],
    labor: 2500,
    diagnosis: 'Disque saturé, système endommagé',
    repair: 'Sauvegarde et réinstallation du système',
  },
  {
    label: text('Surchauffe', 'Overheating', 'سخونة زائدة'),
    weight: 9,
    of: computers,
    labor: 3000,
    diagnosis: 'Ventilateur bloqué par la poussière, pâte thermique sèche',
    repair: 'Nettoyage et nouvelle pâte thermique',
  },
  {
    label: text("Pas d'image", 'No picture', 'لا توجد صورة'),
    weight: 7,
    of: ['console'],
    labor: 5500,
    hopeless: 0.15,
    diagnosis: 'Port HDMI arraché',
    repair: 'Remplacement du port HDMI',
  },
];

/** Products that are sold at the counter, with their prices and how often they are sold. */
export const accessories = [
  { name: 'Verre trempé', sku: 'VT-01', price: 500, cost: 150, weight: 20 },
  { name: 'Coque silicone', sku: 'CQ-01', price: 800, cost: 300, weight: 16 },
  { name: 'Câble USB-C 1 m', sku: 'CB-01', price: 700, cost: 280, weight: 14 },
  { name: 'Câble Lightning 1 m', sku: 'CB-02', price: 900, cost: 350, weight: 9 },
  { name: 'Chargeur rapide 25 W', sku: 'CH-01', price: 2200, cost: 1200, weight: 10 },
  { name: 'Écouteurs filaires', sku: 'EC-01', price: 900, cost: 400, weight: 9 },
  { name: 'Écouteurs Bluetooth', sku: 'EC-02', price: 3500, cost: 2100, weight: 6 },
  { name: 'Carte mémoire 64 Go', sku: 'CM-01', price: 1800, cost: 1100, weight: 7 },
  { name: 'Clé USB 32 Go', sku: 'CM-02', price: 1200, cost: 700, weight: 6 },
  { name: 'Batterie externe 10 000 mAh', sku: 'BE-01', price: 3200, cost: 2000, weight: 4 },
  { name: 'Support voiture', sku: 'SV-01', price: 1100, cost: 500, weight: 4 },
] as const;

/**
 * The phone numbers are in international form, like those in `sampleStaff`, and none of them is
 * used by a member there.
 */
export const suppliers = [
  { name: 'Sarl Pièces GSM', contactName: 'Hocine Belkacem', phone: '+213550000201', wilaya: 'Alger' },
  { name: 'Bazar Mobile El Eulma', contactName: 'Walid Amrani', phone: '+213550000202', wilaya: 'Sétif' },
  { name: 'InfoParts Belfort', contactName: 'Sabrina Merad', phone: '+213550000203', wilaya: 'Alger' },
] as const;

/**
 * French and Arabic are mixed, so the sample also contains text that runs from right to left. One
 * note mentions the owner from `sampleStaff` by first name and has to change along with it.
 */
export const notes = [
  'Client pressé, appeler dès que possible',
  'Ne pas effacer les photos',
  'Code de déverrouillage donné au comptoir',
  'Pièce commandée, arrivée prévue jeudi',
  'Le client passe après 17 h',
  'Rayures déjà présentes sur le cadre',
  'Remise accordée par Amel',
  'Testé deux heures, tout fonctionne',
  'الزبون يفضل الاتصال مساءً',
  'تم الاتفاق على السعر بالهاتف',
  'القطعة الأصلية غير متوفرة حاليًا',
] as const;
