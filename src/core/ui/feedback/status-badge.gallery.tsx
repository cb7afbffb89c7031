/*
 * Draws a badge for every tone in both sizes, then the harder cases: struck-through text, a long
 * label in a narrow column, and counts on a button. The `labels` record supplies both the words
 * and the list of tones, so the samples follow from it.
 */
import { mdiBellOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { notifications } from '#core/l10n/words.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Badged } from './badged.tsx';
import { StatusBadge, type StatusTone } from './status-badge.tsx';

/**
 * Typed as a full `Record`, so a tone added to `StatusTone` fails the type check until it has a
 * label here, and then shows up in the gallery by itself. The order of the entries is the order of
 * the badges.
 */
const labels: Record<StatusTone, ReturnType<typeof text>> = {
  pending: text('En attente', 'Pending', 'قيد الانتظار'),
  inspected: text('Diagnostiqué', 'Inspected', 'تم الفحص'),
  accepted: text('Devis accepté', 'Quote accepted', 'تم قبول العرض'),
  waitingParts: text('Attente pièces', 'Waiting for parts', 'في انتظار القطع'),
  inProgress: text('En réparation', 'In repair', 'قيد الإصلاح'),
  completed: text('Réparé', 'Repaired', 'تم الإصلاح'),
  ready: text('Prêt à récupérer', 'Ready for pickup', 'جاهز للاستلام'),
  refused: text('Devis refusé', 'Quote refused', 'تم رفض العرض'),
  delivered: text('Livré', 'Delivered', 'تم التسليم'),
  returned: text('Rendu non réparé', 'Returned unrepaired', 'أعيد دون إصلاح'),
  cancelled: text('Annulé', 'Cancelled', 'ملغى'),
};

export function StatusBadges() {
  const t = useText();
  // One element used in both count samples. React mounts it separately in each place, so the two
  // buttons share no state.
  const bell = <IconButton label={t(notifications)} icon={mdiBellOutline} />;
  // `Object.keys` is typed as `string[]`; the cast holds because the record has exactly the tones
  // as its keys.
  const tones = Object.keys(labels) as StatusTone[];
  return (
    <>
      {(['m', 's'] as const).map((size) => (
        <Sample key={size} name={size}>
          {tones.map((tone) => (
            <StatusBadge key={tone} tone={tone} label={t(labels[tone])} size={size} />
          ))}
        </Sample>
      ))}
      <Sample name="struck through, in a narrow column">
        <StatusBadge tone="cancelled" label={t(labels.cancelled)} strikeThrough />
        <div style={{ width: 96 }}>
          <StatusBadge
            tone="waitingParts"
            label={`${t(labels.waitingParts)} · ${t(labels.accepted)} · ${t(labels.pending)}`}
          />
        </div>
      </Sample>
      <Sample name="a count on a button, more than it tells">
        <Badged count={3}>{bell}</Badged>
        <Badged count={120} most={99}>
          {bell}
        </Badged>
      </Sample>
    </>
  );
}
