import { text } from '#core/l10n/text.ts';

export const title = text('Tests fonctionnels', 'Functional checks', 'الاختبارات الوظيفية');
export const allOk = text('Tout OK', 'All OK', 'الكل يعمل');
export const hint = text(
  'Touchez un test : OK → En panne → Non testé',
  'Tap a check: OK → Fails → Not tested',
  'اضغط على الاختبار: يعمل ← لا يعمل ← لم يُختبر',
);
export const notSet = text('Non renseigné', 'Not set', 'غير محدد');
export const atIntake = text('Au dépôt : {result}', 'At intake: {result}', 'عند الاستلام: {result}');
export const regressed = text(
  'OK au dépôt, en panne maintenant : {checks}',
  'OK at intake, failing now: {checks}',
  'كان يعمل عند الاستلام ولا يعمل الآن: {checks}',
);
export const checksAtIntake = text(
  'Tests au dépôt : {checks}',
  'Checks at intake: {checks}',
  'الاختبارات عند الاستلام: {checks}',
);
export const checksAtHandover = text(
  'Tests à la remise : {checks}',
  'Checks at hand-over: {checks}',
  'الاختبارات عند التسليم: {checks}',
);
