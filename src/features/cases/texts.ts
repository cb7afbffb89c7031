import { text } from '#core/l10n/text.ts';

export const activeRepairs = text('Réparations actives', 'Active repairs', 'الإصلاحات الجارية');
export const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
export const loadFailed = text(
  'Impossible de charger les réparations.',
  'Could not load the repairs.',
  'تعذّر تحميل الإصلاحات.',
);

export const urgent = text('Urgent', 'Urgent', 'عاجل');
export const createdOffline = text('Créé hors ligne', 'Created offline', 'أُنشئ دون اتصال');
export const sample = text('Exemple', 'Sample', 'مثال');

export const columnTitles = {
  reference: text('Réf.', 'Ref.', 'المرجع'),
  customer: text('Client', 'Customer', 'الزبون'),
  devices: text('Appareils', 'Devices', 'الأجهزة'),
  status: text('Statut', 'Status', 'الحالة'),
  outcome: text('Issue', 'Outcome', 'النتيجة'),
  technician: text('Technicien', 'Technician', 'التقني'),
  promised: text('Promis le', 'Promised', 'التاريخ الموعود'),
  closed: text('Clôturé le', 'Closed on', 'تاريخ الإغلاق'),
  balance: text('Reste', 'Balance', 'الباقي'),
};

export const layout = text('Affichage', 'Layout', 'العرض');
export const layouts = {
  list: text('Tableau', 'Table', 'جدول'),
  board: text('Kanban', 'Kanban', 'كانبان'),
};

export const searchHint = text(
  'Nom, téléphone, référence, IMEI…',
  'Name, phone, reference, IMEI…',
  'الاسم، الهاتف، المرجع، IMEI…',
);
export const views = text('Vues', 'Views', 'طرق العرض');
export const viewNames = {
  mine: text('Mes réparations', 'My repairs', 'إصلاحاتي'),
  overdue: text('En retard', 'Overdue', 'المتأخرة'),
  balance: text('Avec solde', 'With balance', 'عليها رصيد'),
  urgent: text('Urgent', 'Urgent', 'عاجل'),
  uncollected: text('Non récupérés', 'Uncollected', 'غير المستلمة'),
};

export const rowActions = {
  open: text('Ouvrir', 'Open', 'فتح'),
  move: text('Déplacer vers…', 'Move to…', 'نقل إلى…'),
  notify: text('Prévenir le client', 'Notify customer', 'إبلاغ الزبون'),
  call: text('Appeler', 'Call', 'اتصال'),
};

export const unassigned = text('Non assigné', 'Unassigned', 'غير مُسند');
export const grouping = text('Regrouper', 'Group', 'تجميع');
export const groupings = {
  none: text('Aucun regroupement', 'No grouping', 'بدون تجميع'),
  technician: text('Par technicien', 'By technician', 'حسب التقني'),
  priority: text('Par priorité', 'By priority', 'حسب الأولوية'),
};
