/*
 * Holds the vocabulary of an import from a file, from its type and encoding to the fields that
 * columns are matched with, the stages it passes, the totals it reports and the reasons for
 * refusing a row. The type of import selects the list of fields, and `ImportFieldOf` makes the
 * same selection for the compiler. Most lists carry texts in French, English and Arabic, in that
 * order; the stages and totals are bare names without texts. The code here only declares these
 * values and does no importing itself.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** What can be imported from a file. */
export const importTypes = codes(
  {
    customers: text('Clients', 'Customers', 'الزبائن'),
    parts: text('Pièces', 'Parts', 'قطع الغيار'),
    open_cases: text('Réparations en cours', 'Open repairs', 'الإصلاحات الجارية'),
    suppliers: text('Fournisseurs', 'Suppliers', 'الموردون'),
    labor_prices: text("Tarifs main-d'œuvre", 'Labor prices', 'أسعار اليد العاملة'),
  },
  'customers',
);

/**
 * Each of these types needs a list of the same name in `importFields`, because `ImportFieldOf`
 * uses the type as a key there. Adding a type without its fields is a compile error at that place.
 * For example, `ImportFieldOf<'suppliers'>` is one of `name`, `phone`, `email`, `address`, `nif`
 * and `notes`.
 */
export type ImportType = CodeOf<typeof importTypes>;

/** The stages of an import. Up to `ready` nothing has been written; the last four are its possible ends. */
export const importStatuses = [
  'pending',
  'mapping',
  'validating',
  'ready',
  'running',
  'completed',
  'failed',
  'cancelled',
  'undone',
] as const;

/**
 * The union is read from the array, which needs `as const`: without it the type would be just
 * `string`. The order has a meaning, so a new stage must go in the right place. The first four
 * come before any writing, `running` is the one during which rows are written, and the last four,
 * from `completed` to `undone`, are ends.
 */
export type ImportStatus = (typeof importStatuses)[number];

/** How many rows were checked, read and written. Undoing an import adds `reverted` and `kept`. */
export type ImportTotals = Readonly<Partial<Record<ImportTotal, number>>>;

/**
 * These are the keys of `ImportTotals`, where each may be absent. A missing count reads as
 * undefined, which is not the same as a count of zero, so arithmetic needs a default: with `{
 * rows: 120, errors: 3 }`, `totals.skipped + 1` would be NaN at run time, and `(totals.skipped ??
 * 0) + 1` is 1. Unlike the other unions here, this one is written by hand, with no list of values
 * to loop over.
 */
export type ImportTotal =
  | 'valid'
  | 'errors'
  | 'duplicates'
  | 'rows'
  | 'processed'
  | 'created'
  | 'updated'
  | 'skipped'
  | 'reverted'
  | 'kept';

/** What happens to a row that the shop already has. */
export const duplicateStrategies = codes(
  {
    skip: text('Ignorer la ligne', 'Skip the row', 'تجاهل السطر'),
    update: text('Mettre à jour la fiche existante', 'Update the existing record', 'تحديث البيانات الموجودة'),
    create: text('Créer quand même', 'Create anyway', 'الإنشاء على أي حال'),
  },
  'skip',
);

/**
 * The three choices differ in what is left afterwards for a row that matches an existing record:
 * `skip` leaves the record as it was, `update` changes it, and `create` puts a second one beside
 * it. The totals have a matching name for each: `skipped`, `updated` and `created`.
 */
export type DuplicateStrategy = CodeOf<typeof duplicateStrategies>;

/**
 * The keys are labels that the web's `TextDecoder` knows, so their spelling matters. The two
 * Windows encodings use one byte a character, and a wrong choice between them gives wrong letters
 * rather than an error: the byte 0xC7 is `Ç` in windows-1252 and the Arabic letter alef in
 * windows-1256.
 */
export const importEncodings = codes({
  'utf-8': text('UTF-8', 'UTF-8', 'UTF-8'),
  'windows-1256': text('Windows-1256 (arabe)', 'Windows-1256 (Arabic)', 'Windows-1256 (عربي)'),
  'windows-1252': text('Windows-1252 (français)', 'Windows-1252 (French)', 'Windows-1252 (فرنسي)'),
});

/**
 * Only the exact spellings above belong to this type. `utf8`, which `TextDecoder` would also take,
 * is refused by the compiler.
 */
export type ImportEncoding = CodeOf<typeof importEncodings>;

/** What a column of the file can contain, by type of import. */
export const importFields = {
  customers: codes({
    name: text('Nom', 'Name', 'الاسم'),
    phone: text('Téléphone', 'Phone', 'الهاتف'),
    phone_2: text('Téléphone 2', 'Phone 2', 'الهاتف 2'),
    email: text('E-mail', 'Email', 'البريد الإلكتروني'),
    address: text('Adresse', 'Address', 'العنوان'),
    wilaya: text('Wilaya', 'Wilaya', 'الولاية'),
    city: text('Commune', 'City', 'البلدية'),
    type: text('Type', 'Type', 'النوع'),
    company_name: text('Raison sociale', 'Company name', 'الاسم القانوني'),
    nif: text('NIF', 'Tax ID (NIF)', 'الرقم الجبائي'),
    tags: text('Étiquettes', 'Tags', 'الوسوم'),
    notes: text('Notes', 'Notes', 'ملاحظات'),
    locale: text('Langue', 'Language', 'اللغة'),
    marketing_consent: text('Accord marketing', 'Marketing consent', 'الموافقة التسويقية'),
  }),
  parts: codes({
    name: text('Désignation', 'Name', 'التسمية'),
    sku: text('Référence (SKU)', 'SKU', 'المرجع (SKU)'),
    barcode: text('Code-barres', 'Barcode', 'الرمز الشريطي'),
    category: text('Catégorie', 'Category', 'الفئة'),
    brand: text('Marque', 'Brand', 'العلامة التجارية'),
    quality: text('Qualité', 'Quality', 'الجودة'),
    compatible: text('Modèles compatibles', 'Compatible models', 'الطرازات المتوافقة'),
    quantity: text('Quantité en stock', 'Quantity in stock', 'الكمية في المخزون'),
    unit: text('Unité', 'Unit', 'الوحدة'),
    pack_qty: text('Pièces par lot', 'Pieces per pack', 'القطع في العبوة'),
    alert_threshold: text("Seuil d'alerte", 'Alert threshold', 'حد التنبيه'),
    buy_price: text("Prix d'achat", 'Buy price', 'سعر الشراء'),
    sell_price: text('Prix de vente', 'Sell price', 'سعر البيع'),
    sell_price_semi_wholesale: text('Prix semi-gros (B)', 'Semi-wholesale price (B)', 'سعر نصف الجملة (B)'),
    sell_price_wholesale: text('Prix de gros (C)', 'Wholesale price (C)', 'سعر الجملة (C)'),
    supplier: text('Fournisseur', 'Supplier', 'المورد'),
    location: text('Emplacement', 'Location', 'المكان'),
    active: text('Active', 'Active', 'نشطة'),
  }),
  open_cases: codes({
    customer_name: text('Nom du client', 'Customer name', 'اسم الزبون'),
    customer_phone: text('Téléphone du client', 'Customer phone', 'هاتف الزبون'),
    received_at: text('Date de réception', 'Received on', 'تاريخ الاستلام'),
    status: text('Statut', 'Status', 'الحالة'),
    category: text("Type d'appareil", 'Device type', 'نوع الجهاز'),
    brand: text('Marque', 'Brand', 'العلامة'),
    model: text('Modèle', 'Model', 'الطراز'),
    serial_imei: text('IMEI / n° de série', 'IMEI / serial number', 'IMEI / الرقم التسلسلي'),
    reported_problem: text('Panne déclarée', 'Reported problem', 'العطل المصرح به'),
    agreed_price: text('Prix convenu', 'Agreed price', 'السعر المتفق عليه'),
    deposit_paid: text('Acompte versé', 'Deposit paid', 'العربون المدفوع'),
    promised_at: text('Date promise', 'Promised on', 'التاريخ الموعود'),
    technician: text('Technicien', 'Technician', 'التقني'),
    notes: text('Notes', 'Notes', 'ملاحظات'),
    legacy_reference: text('Ancienne référence', 'Old reference', 'المرجع القديم'),
  }),
  suppliers: codes({
    name: text('Nom', 'Name', 'الاسم'),
    phone: text('Téléphone', 'Phone', 'الهاتف'),
    email: text('E-mail', 'Email', 'البريد الإلكتروني'),
    address: text('Adresse', 'Address', 'العنوان'),
    nif: text('NIF', 'Tax ID (NIF)', 'الرقم الجبائي'),
    notes: text('Notes', 'Notes', 'ملاحظات'),
  }),
  labor_prices: codes({
    category: text("Catégorie d'appareil", 'Device category', 'فئة الجهاز'),
    repair_label: text('Réparation', 'Repair', 'الإصلاح'),
    labor_price: text("Prix main-d'œuvre", 'Labor price', 'سعر اليد العاملة'),
    brand: text('Marque', 'Brand', 'العلامة'),
    model: text('Modèle', 'Model', 'الموديل'),
  }),
};

/** A field of one type: `ImportFieldOf<'customers'>`. */
export type ImportFieldOf<Type extends ImportType> = CodeOf<(typeof importFields)[Type]>;

/** Why a row is refused. */
export const importRowErrors = codes(
  {
    required: text('obligatoire', 'required', 'إلزامي'),
    max: text('trop long', 'too long', 'طويل جدًا'),
    phone: text('numéro invalide', 'invalid number', 'رقم غير صالح'),
    email: text('adresse invalide', 'invalid address', 'بريد إلكتروني غير صالح'),
    in: text('valeur non reconnue', 'unrecognised value', 'قيمة غير معروفة'),
    boolean: text('oui ou non attendu', 'yes or no expected', 'يجب أن تكون القيمة نعم أو لا'),
    phone_taken: text(
      'numéro déjà utilisé par un autre client',
      'number already used by another customer',
      'الرقم مستعمل من طرف زبون آخر',
    ),
    phone_already_used: text(
      'numéro déjà utilisé par un autre client',
      'number already used by another customer',
      'الرقم مستعمل من طرف زبون آخر',
    ),
    barcode_already_used: text(
      'code-barres déjà utilisé par une autre pièce',
      'barcode already used by another part',
      'الرمز الشريطي مستعمل لقطعة أخرى',
    ),
    format: text('format non valide', 'invalid format', 'صيغة غير صالحة'),
    integer: text('nombre entier attendu', 'whole number expected', 'يجب إدخال عدد صحيح'),
    min: text('trop court', 'too short', 'قصير جدًا'),
    money: text('montant non valide', 'invalid amount', 'مبلغ غير صالح'),
    sku_already_used: text(
      'référence déjà utilisée par une autre pièce',
      'SKU already used by another part',
      'المرجع مستعمل لقطعة أخرى',
    ),
    unknown: text(
      'valeur inconnue (création désactivée)',
      'unknown value (creation turned off)',
      'قيمة غير معروفة (الإنشاء معطل)',
    ),
    date: text('date non valide (jj/mm/aaaa)', 'invalid date (dd/mm/yyyy)', 'تاريخ غير صالح (يوم/شهر/سنة)'),
    future: text('date dans le futur', 'date in the future', 'تاريخ في المستقبل'),
    status_not_open: text(
      'statut inconnu ou réparation déjà clôturée',
      'unknown status or repair already closed',
      'حالة غير معروفة أو الإصلاح مغلق بالفعل',
    ),
    too_many_items: text(
      'plus de 20 appareils pour la même référence',
      'more than 20 devices for the same reference',
      'أكثر من 20 جهازًا لنفس المرجع',
    ),
    signature_required: text(
      'signature de dépôt exigée par vos réglages',
      'intake signature required by your settings',
      'توقيع الإيداع إلزامي حسب إعداداتك',
    ),
    invalid: text('valeur refusée', 'value refused', 'قيمة مرفوضة'),
    duplicate: text('déjà importé', 'already imported', 'تم استيراده من قبل'),
    customer_blacklisted: text(
      'client sur liste noire',
      'customer on the blacklist',
      'الزبون في القائمة السوداء',
    ),
    customer_anonymized: text('client anonymisé', 'anonymised customer', 'زبون مجهول الهوية'),
    labor_price_exists: text(
      'ce tarif existe déjà (même catégorie, marque, modèle et réparation)',
      'this price already exists (same category, brand, model and repair)',
      'هذا السعر موجود من قبل (نفس الفئة والعلامة والموديل والإصلاح)',
    ),
  },
  'unknown',
);

/**
 * Two codes can share one text: `phone_taken` and `phone_already_used` read the same to people, so
 * code that looks for a phone conflict must compare with both. Some texts also state rules that
 * are applied elsewhere. The limit of 20 devices is written out in all three languages of
 * `too_many_items` and must be changed there along with the rule. The text of `date` promises the
 * day first, so 03/04/2025 means 3 April.
 */
export type ImportRowError = CodeOf<typeof importRowErrors>;
