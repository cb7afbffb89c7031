/*
 * Declares the report on technicians: its texts, the permission it needs, its filters,
 * readTechnicians as its source and a layout with a single table. The rows arrive complete and
 * sorted, so the columns just pick values and calculate nothing. The note under the layout's
 * control explains how the reopenings and workload are counted, and adds the basis of the
 * commission when the member may see it.
 */
import { type Text, text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table } from '../report/sections.ts';
import type { CommissionBasis } from './commission.ts';
import { readTechnicians, type TechnicianFigures } from './read-technicians.ts';

/**
 * Hidden amounts arrive as undefined and unknown ones as null, and the functions pass both on
 * unchanged. Replacing either with 0 would show a number that nobody calculated. The commission
 * rate is in basis points, so 1250 stands for 12.5 percent.
 */
const columns: readonly ReportColumn<TechnicianFigures>[] = [
  { name: 'technician', kind: 'technician', value: ({ name }) => name },
  { name: 'delivered', kind: 'count', value: ({ delivered }) => delivered },
  { name: 'items', kind: 'count', value: ({ items }) => items },
  { name: 'repair_time', kind: 'hours', value: ({ repairTime }) => repairTime },
  { name: 'repair_time_net', kind: 'hours', value: ({ repairTimeNet }) => repairTimeNet },
  { name: 'total_days', kind: 'decimal', value: ({ totalDays }) => totalDays },
  { name: 'billed', kind: 'money', value: ({ billed }) => billed },
  { name: 'labor', kind: 'money', value: ({ labor }) => labor },
  { name: 'commission_rate', kind: 'percent', value: ({ commissionRate }) => commissionRate },
  { name: 'commission', kind: 'money', value: ({ commission }) => commission },
  { name: 'reopen_rate', kind: 'percent', value: ({ reopenRate }) => reopenRate },
  { name: 'workload', kind: 'count', value: ({ workload }) => workload },
];

/**
 * The type asks for a text for every basis, so a new basis does not compile until it is explained
 * here.
 */
const commissionNotes: Readonly<Record<CommissionBasis, Text>> = {
  labor: text(
    "Commission calculée sur la main d'œuvre hors TVA des appareils acceptés.",
    'Commission is calculated on the labor, without VAT, of the accepted items.',
    'تُحسب العمولة على أجرة اليد العاملة دون الضريبة للأجهزة المقبولة.',
  ),
  profit: text(
    'Commission calculée sur le bénéfice : montant facturé hors TVA moins le coût des pièces, par appareil accepté.',
    'Commission is calculated on profit: billed amount without VAT minus parts cost, per accepted item.',
    'تُحسب العمولة على الربح: المبلغ المفوتر دون الضريبة ناقص تكلفة القطع، لكل جهاز مقبول.',
  ),
  billed: text(
    'Commission calculée sur le montant facturé.',
    'Commission is calculated on the billed amount.',
    'تُحسب العمولة على المبلغ المفوتر.',
  ),
};

/** Other pages count them in another way: all that came back in a period, and the repairs that are being worked on. */
const whatCounts = text(
  'Réouvertures : réparations revenues pour la même panne, sur celles livrées en 3 mois. Charge actuelle : toutes les réparations ouvertes, même prêtes.',
  'Reopens: repairs that came back with the same fault, out of those delivered in 3 months. Current workload: all open repairs, even if they are ready.',
  'إعادة الفتح: الإصلاحات التي عادت بالعطل نفسه، من بين المسلَّمة خلال 3 أشهر. عبء العمل الحالي: كل الإصلاحات المفتوحة، حتى الجاهزة منها.',
);

/**
 * Joins two texts language by language, so that a reader gets both sentences in one language. The
 * order of the arguments to text is French, English, Arabic, and has to match.
 */
const followedBy = (one: Text, next: Text) =>
  text(`${one.fr} ${next.fr}`, `${one.en} ${next.en}`, `${one.ar} ${next.ar}`);

export const techniciansReport = report({
  title: text('Performance des techniciens', 'Technician performance', 'أداء التقنيين'),
  description: text(
    'Réparations livrées, délais, réouvertures, commission et charge par technicien.',
    'Delivered repairs, times, reopens, commission and workload per technician.',
    'الإصلاحات المسلَّمة والمدد وإعادة الفتح والعمولة وعبء العمل لكل تقني.',
  ),
  needs: ['reports.view'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId'],
  read: readTechnicians,
  // The basis is undefined for a member who may not see commissions, which includes a commission
  // on profit when costs are hidden. The note then leaves out how commission is calculated and
  // keeps the rest. The bars refer to a column by its name, so renaming that column means changing
  // it here too.
  layout: ({ technicians, commissionBasis }) => [
    table(technicians, columns, {
      bars: 'delivered',
      note: commissionBasis ? followedBy(commissionNotes[commissionBasis], whatCounts) : whatCounts,
    }),
  ],
});
