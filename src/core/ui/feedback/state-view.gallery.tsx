/*
 * Shows the views that stand in for missing content, once as a full page and once compact. The
 * same four views are drawn in both passes, so the two samples differ only in `compact`. No data
 * is loaded: texts are fixed and the buttons do nothing.
 */
import { mdiCellphoneCog, mdiPlus } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { AccessDeniedView } from './access-denied-view.tsx';
import { LoadErrorView } from './load-error-view.tsx';
import { NoResultsView } from './no-results-view.tsx';
import { StateView } from './state-view.tsx';

const noRepairs = text('Aucune réparation pour le moment', 'No repairs yet', 'لا توجد إصلاحات بعد');
const takeInFirst = text(
  'Enregistrez le premier appareil que le client vous confie, il apparaîtra ici.',
  'Take in the first device that a customer hands you: it will show here.',
  'سجّل أول جهاز يسلّمه لك الزبون وسيظهر هنا.',
);
const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
/**
 * Goes to `LoadErrorView` as its `detail`, not as a title.
 */
const offline = text(
  "Le serveur de la boutique n'a pas répondu.",
  'The shop server did not answer.',
  'لم يستجب خادم المتجر.',
);

/**
 * With `compact` false, `StateView` has an `h2`, an icon of 48 and a filled button; with true, a
 * `p`, an icon of 20 and a subtle button.
 */
export function StateViews() {
  const t = useText();
  const clear = () => {};
  return (
    <>
      {[false, true].map((compact) => (
        <Sample key={String(compact)} name={compact ? 'compact' : 'page'} wide>
          <StateView
            icon={mdiCellphoneCog}
            title={t(noRepairs)}
            message={t(takeInFirst)}
            action={{ label: t(newRepair), icon: mdiPlus, onPress: clear }}
            compact={compact}
          />
          <NoResultsView query=" écran A52 " onClearFilters={clear} compact={compact} />
          <AccessDeniedView compact={compact} />
          <LoadErrorView detail={t(offline)} onRetry={clear} compact={compact} />
        </Sample>
      ))}
    </>
  );
}
