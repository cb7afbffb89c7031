/*
 * Groups the permissions into modules and gives each its label in French, English and Arabic, some
 * with a description or a sensitive mark. It holds words only: whether a member may do something
 * is decided elsewhere, by permission key. The handler for GET /permissions walks the constant in
 * the order written here, translates the texts and sends the result, so moving an entry moves it
 * in that reply. The types around the constant tie it to Permission in both directions: a key that
 * is no permission and a permission without an entry both stop compilation.
 */
import type { Permission } from '#core/auth/permissions.ts';
import { type Text, text } from '#core/l10n/text.ts';

/**
 * The words for one permission. Both optional fields are left out where they do not apply, and the
 * reply to GET /permissions fills them in: a missing description is sent as an empty text and a
 * missing sensitive as false. The type of sensitive is the literal true, so an entry cannot say
 * false; there is one way to write an ordinary permission. For example, 'cases.create' has only a
 * label here and reaches the client with an empty description and sensitive false. The mark is
 * passed on as information and blocks nothing in that handler.
 */
export interface PermissionWords {
  readonly label: Text;
  /** Explains what the label does not. */
  readonly description?: Text;
  /** The permission shows secrets, moves booked money, or allows something that cannot be undone. */
  readonly sensitive?: true;
}

/**
 * The shape that each module must have, used only to check the constant below. The record is
 * partial because a module lists just its own share of the permissions, yet its keys must come
 * from Permission, so a misspelt key does not compile. The prefix of a key need not match its
 * module: 'stock.adjust' stands under parts, and 'cash.manage' and 'expenses.manage' under
 * payments. The types do not notice a permission that stands in two modules; it would be listed
 * twice, so keep each in one place.
 */
interface PermissionModule {
  readonly label: Text;
  readonly permissions: Readonly<Partial<Record<Permission, PermissionWords>>>;
}

/**
 * All permissions, with the words in which they are offered to whoever edits a role. The limits on statuses and
 * discounts are shown beside the modules `cases` and `discounts`.
 */
export const permissionModules = {
  cases: {
    label: text('Réparations', 'Repairs', 'الإصلاحات'),
    permissions: {
      'cases.view_all': {
        label: text('Voir toutes les réparations', 'See all repairs', 'رؤية كل الإصلاحات'),
        description: text('De ses succursales.', 'Of their branches.', 'في فروعه.'),
      },
      'cases.view_assigned': {
        label: text('Voir ses réparations', 'See their own repairs', 'رؤية إصلاحاته'),
        description: text(
          'Seulement celles qui lui sont confiées.',
          'Only those assigned to them.',
          'المسندة إليه فقط.',
        ),
      },
      'cases.create': { label: text('Prendre un appareil en charge', 'Take devices in', 'استلام الأجهزة') },
      'cases.edit': {
        label: text('Modifier une réparation', 'Edit repairs', 'تعديل الإصلاحات'),
        description: text(
          'Diagnostic, appareils, pièces, technicien.',
          'Diagnosis, devices, parts, technician.',
          'التشخيص والأجهزة والقطع والتقني.',
        ),
      },
      'cases.change_status': {
        label: text('Changer le statut', 'Change the status', 'تغيير الحالة'),
        description: text(
          "Jusqu'à la restitution au client.",
          'Up to handing the device back.',
          'إلى غاية تسليم الجهاز للزبون.',
        ),
      },
      'cases.set_price': { label: text('Fixer les prix', 'Set prices', 'تحديد الأسعار') },
      'cases.close_with_debt': {
        label: text(
          'Restituer avec un reste à payer',
          'Hand over with a balance due',
          'التسليم مع مبلغ متبقٍّ',
        ),
        description: text(
          "Utile si l'atelier limite les crédits à certains membres.",
          'Matters where the shop lets only some members do so.',
          'يهم إذا كانت الورشة تسمح بذلك لبعض الأعضاء فقط.',
        ),
      },
      'cases.view_secrets': {
        label: text('Voir les codes de déverrouillage', 'See unlock codes', 'رؤية رموز فتح القفل'),
        sensitive: true,
      },
      'cases.cancel': { label: text('Annuler une réparation', 'Cancel repairs', 'إلغاء الإصلاحات') },
      'cases.reopen': { label: text('Rouvrir une réparation', 'Reopen repairs', 'إعادة فتح الإصلاحات') },
      'cases.delete': {
        label: text('Supprimer une réparation', 'Delete repairs', 'حذف الإصلاحات'),
        sensitive: true,
      },
    },
  },
  customers: {
    label: text('Clients', 'Customers', 'الزبائن'),
    permissions: {
      'customers.view': { label: text('Voir les clients', 'See customers', 'رؤية الزبائن') },
      'customers.manage': {
        label: text('Ajouter et modifier des clients', 'Add and edit customers', 'إضافة الزبائن وتعديلهم'),
      },
      'customers.merge': {
        label: text('Fusionner des clients', 'Merge customers', 'دمج الزبائن'),
        sensitive: true,
      },
      'customers.anonymize': {
        label: text('Anonymiser un client', 'Anonymise customers', 'إخفاء هوية الزبائن'),
        description: text(
          'Efface ses données personnelles pour toujours.',
          'Erases their personal data for good.',
          'يمسح بياناتهم الشخصية نهائيًا.',
        ),
        sensitive: true,
      },
    },
  },
  parts: {
    label: text('Pièces et stock', 'Parts and stock', 'القطع والمخزون'),
    permissions: {
      'parts.view': {
        label: text('Voir les pièces et le stock', 'See parts and stock', 'رؤية القطع والمخزون'),
      },
      'parts.manage': {
        label: text(
          'Gérer le catalogue et les entrées de stock',
          'Manage the catalogue and stock in',
          'إدارة كتالوج القطع وإدخالات المخزون',
        ),
      },
      'stock.adjust': {
        label: text('Corriger et compter le stock', 'Adjust and count the stock', 'تصحيح المخزون وجرده'),
      },
      'parts.view_buy_price': {
        label: text("Voir les prix d'achat", 'See purchase prices', 'رؤية أسعار الشراء'),
        description: text('Et les marges.', 'And margins.', 'وهوامش الربح.'),
        sensitive: true,
      },
    },
  },
  payments: {
    label: text('Paiements et caisse', 'Payments and cash', 'المدفوعات والصندوق'),
    permissions: {
      'payments.view': { label: text('Voir les paiements', 'See payments', 'رؤية المدفوعات') },
      'payments.create': { label: text('Encaisser', 'Collect payments', 'تحصيل الدفعات') },
      'cash.manage': {
        label: text('Ouvrir et clôturer la caisse', 'Open and close the register', 'فتح الصندوق وإقفاله'),
      },
      'expenses.manage': { label: text('Saisir les dépenses', 'Record expenses', 'تسجيل المصاريف') },
      'payments.refund': {
        label: text('Rembourser', 'Refund', 'إرجاع المبالغ'),
        sensitive: true,
      },
      'payments.reverse': {
        label: text('Contre-passer un paiement', 'Reverse payments', 'إلغاء الدفعات بقيد عكسي'),
        sensitive: true,
      },
      'payments.write_off': {
        label: text('Abandonner une dette', 'Write off debts', 'شطب الديون'),
        sensitive: true,
      },
      'payments.delete': {
        label: text('Supprimer un paiement', 'Delete payments', 'حذف الدفعات'),
        sensitive: true,
      },
    },
  },
  sales: {
    label: text('Ventes', 'Sales', 'المبيعات'),
    permissions: {
      'sales.create': { label: text('Vendre au comptoir', 'Counter sales', 'البيع في المحل') },
      'sales.use_price_tiers': {
        label: text(
          'Vendre en demi-gros et en gros',
          'Sell at semi-wholesale and wholesale',
          'البيع بنصف الجملة والجملة',
        ),
      },
      'sales.on_credit': { label: text('Vendre à crédit', 'Sell on credit', 'البيع بالآجل') },
      'sales.void': {
        label: text('Annuler une vente', 'Void sales', 'إلغاء المبيعات'),
        sensitive: true,
      },
    },
  },
  discounts: {
    label: text('Remises', 'Discounts', 'الخصومات'),
    permissions: {
      'discounts.apply': { label: text('Appliquer des remises', 'Apply discounts', 'تطبيق الخصومات') },
    },
  },
  quotes: {
    label: text('Devis', 'Quotes', 'عروض الأسعار'),
    permissions: {
      'quotes.view': { label: text('Voir les devis', 'See quotes', 'رؤية عروض الأسعار') },
      'quotes.manage': {
        label: text('Rédiger et envoyer des devis', 'Write and send quotes', 'كتابة عروض الأسعار وإرسالها'),
      },
    },
  },
  used_devices: {
    label: text('Occasions', 'Used devices', 'المستعمل'),
    permissions: {
      'used_devices.manage': {
        label: text('Gérer les occasions', 'Manage used devices', 'إدارة الأجهزة المستعملة'),
        description: text(
          "Avec l'identité de leurs vendeurs.",
          'Along with who sold them.',
          'مع هوية بائعيها.',
        ),
        sensitive: true,
      },
    },
  },
  reports: {
    label: text('Rapports', 'Reports', 'التقارير'),
    permissions: {
      'reports.view': { label: text('Voir les rapports', 'See reports', 'رؤية التقارير') },
      'reports.financial': {
        label: text('Rapports financiers', 'Financial reports', 'التقارير المالية'),
        description: text(
          "Chiffre d'affaires, dettes, bénéfices.",
          'Revenue, debts, profit.',
          'الإيرادات والديون والأرباح.',
        ),
        sensitive: true,
      },
    },
  },
  shop: {
    label: text('Atelier et équipe', 'Shop and team', 'الورشة والفريق'),
    permissions: {
      'settings.manage': { label: text('Gérer les paramètres', 'Manage settings', 'إدارة الإعدادات') },
      'data.import': { label: text('Importer des fichiers', 'Import files', 'استيراد الملفات') },
      'data.export': {
        label: text('Exporter les données', 'Export data', 'تصدير البيانات'),
        sensitive: true,
      },
      'users.manage': {
        label: text('Gérer les utilisateurs', 'Manage users', 'إدارة المستخدمين'),
        description: text(
          "Inviter, changer de rôle, fermer l'accès d'un appareil.",
          'Invite, change roles, shut devices out.',
          'الدعوة وتغيير الأدوار وإغلاق وصول الأجهزة.',
        ),
        sensitive: true,
      },
      'roles.manage': {
        label: text('Rôles et permissions', 'Roles and permissions', 'الأدوار والصلاحيات'),
        description: text(
          'Décider de ce que chaque rôle permet.',
          'Decide what each role allows.',
          'تحديد ما يسمح به كل دور.',
        ),
        sensitive: true,
      },
    },
  },
} as const satisfies Readonly<Record<string, PermissionModule>>;

/** Makes the compiler name a permission that is missing from all modules. */
type Listed = {
  /**
   * For each module this takes the union of its permission keys, and the index after the closing
   * brace joins them into one union. From discounts comes 'discounts.apply', from quotes come
   * 'quotes.view' and 'quotes.manage', and Listed contains all three. This works only because the
   * constant is declared with "as const satisfies", which checks its shape but keeps the exact
   * keys. If it were annotated with the PermissionModule type instead, each module would seem to
   * hold every permission, and a missing one would go unnoticed.
   */
  [M in keyof typeof permissionModules]: keyof (typeof permissionModules)[M]['permissions'];
}[keyof typeof permissionModules];
// Exclude leaves the permissions that no module lists. When none are left the type is never and
// the line compiles. If 'quotes.view' were taken out of its module but stayed in Permission, the
// type would be 'quotes.view', which does not satisfy never, and the error would name it. The cure
// is to add the entry with its words to a module, not to loosen this line. At run time it is just
// the value null, which is thrown away. Keys that are not permissions are caught earlier, by the
// satisfies on the constant.
null as unknown as Exclude<Permission, Listed> satisfies never;
