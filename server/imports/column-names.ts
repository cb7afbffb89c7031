/*
 * Holds the column titles by which an imported file may call each field, one block for each type
 * of import. It is plain data without any logic: a field leads to a single string, in which commas
 * part the names. The same title can stand for different fields in different types: `état` is the
 * quality of a part but the status of an open case, and `client` is `name` for customers but
 * `customer_name` for open cases. A title therefore has a meaning only together with the type of
 * import, and a lookup must start from the type.
 */
import type { ImportFieldOf, ImportType } from '#core/codes/imports.ts';

/** Common names for columns in French, English and Arabic, besides the labels of the fields. */
export const columnNames: {
  /**
   * Each type of import must have a block, so a new ImportType does not compile until it gets one.
   * Partial lets a block leave out fields, and whoever reads one must expect undefined. A key that
   * is not a field of that type is an error here. Within a block, no name is listed under two
   * fields, which keeps a title from pointing to both: in `parts`, `prix` belongs to `sell_price`
   * alone, while `prix achat` belongs to `buy_price`. Check this before adding a name. A comma
   * cannot be part of a name, since it ends one.
   */
  readonly [Type in ImportType]: Readonly<Partial<Record<ImportFieldOf<Type>, string>>>;
} = {
  customers: {
    name: 'client, nom complet, nom et prénom, nom du client, full name, customer, الزبون, اسم الزبون, الاسم الكامل, الاسم واللقب',
    phone:
      'tél, tel, mobile, portable, gsm, numéro, n° tél, numéro de téléphone, téléphone 1, phone number, رقم الهاتف, هاتف, النقال, الجوال',
    phone_2: 'tél 2, tel 2, mobile 2, autre téléphone, second phone, رقم الهاتف 2, هاتف 2',
    email: 'mail, courriel, adresse e-mail, email address, البريد, الايميل',
    address: 'adresse postale, العنوان, عنوان',
    wilaya: 'ولاية, province',
    city: 'ville, commune, town, المدينة, بلدية',
    type: 'type de client, customer type, نوع الزبون',
    company_name: 'entreprise, société, company, الشركة, اسم الشركة',
    nif: 'numéro fiscal, tax id, رقم التعريف الجبائي',
    tags: 'tags, étiquette, الوسم',
    notes: 'note, remarque, remarques, observation, observations, commentaire, comment, ملاحظة',
    locale: 'langue sms, language, لغة',
    marketing_consent: 'publicité, marketing, consentement',
  },
  parts: {
    name: 'nom, pièce, article, produit, libellé, part, item, product, الاسم, القطعة, المنتج, اسم القطعة',
    sku: 'sku, référence, réf, ref, code, code article, reference, المرجع, الرمز',
    barcode: 'code barre, ean, ean13, gencod, الباركود, رمز شريطي',
    category: 'famille, category, الصنف, التصنيف',
    brand: 'fabricant, العلامة, الماركة',
    quality: 'état, grade',
    compatible: 'compatible, compatibilité, modèles, modèle, models, model, الطراز, الموديل, متوافقة مع',
    quantity: 'quantité, qté, qte, stock, quantity, qty, الكمية, المخزون',
    pack_qty: 'colisage, lot',
    alert_threshold: 'seuil, stock minimum, stock mini, minimum stock, الحد الأدنى',
    buy_price: 'achat, prix achat, pa, coût, cost, purchase price, الشراء',
    sell_price: 'vente, prix vente, prix, pv, prix détail, price, selling price, السعر, الثمن, البيع',
    sell_price_semi_wholesale: 'semi gros, prix demi gros, نصف الجملة',
    sell_price_wholesale: 'gros, prix de gros, wholesale, الجملة',
    supplier: 'المورّد',
    location: 'rayon, étagère, place, shelf, الموقع',
    active: 'actif, نشط, مفعّلة',
  },
  open_cases: {
    customer_name: 'client, nom, nom complet, customer, name, الزبون, الاسم',
    customer_phone: 'téléphone, tél, tel, mobile, numéro, phone, الهاتف, رقم الهاتف',
    received_at:
      "date, reçu le, date d'entrée, date de dépôt, date entrée, received, date received, التاريخ, تاريخ الدخول",
    status: 'état, etat, state, الوضعية',
    category: 'catégorie, type, category, الفئة, النوع',
    brand: 'fabricant, العلامة التجارية, الماركة',
    model: 'appareil, device, الجهاز, الموديل',
    serial_imei: 'imei, numéro de série, n° de série, série, serial, serial number, الرقم التسلسلي',
    reported_problem: 'panne, problème, défaut, description, problem, fault, العطل, المشكل',
    agreed_price: 'prix, montant, total, price, السعر, المبلغ',
    deposit_paid: 'acompte, avance, versement, deposit, العربون, التسبيق',
    promised_at: 'promis le, date de livraison, livraison, promised, due date, تاريخ التسليم',
    technician: 'réparateur, الفني',
    notes: 'note, remarque, observation, observations, ملاحظة',
    legacy_reference:
      'référence, réf, ref, numéro de fiche, n° fiche, fiche, bon, n° bon, reference, ticket, المرجع, رقم الوصل',
  },
  suppliers: {
    name: 'fournisseur, nom du fournisseur, société, supplier, المورد, اسم المورد',
    phone: 'tél, tel, mobile, numéro, phone number, رقم الهاتف, هاتف',
    email: 'mail, courriel, البريد',
    address: 'عنوان',
    nif: 'numéro fiscal, tax id',
    notes: 'note, remarque, observation, ملاحظة',
  },
  labor_prices: {
    category: "catégorie, type, type d'appareil, appareil, category, device type, الفئة, نوع الجهاز",
    repair_label: 'panne, intervention, service, prestation, désignation, repair, fault, العطل, الخدمة',
    labor_price: "prix, tarif, main d'œuvre, montant, price, labor, السعر, الثمن",
    brand: 'العلامة التجارية',
    model: 'الطراز',
  },
};
