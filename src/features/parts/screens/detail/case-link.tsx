/*
 * Shows the reference of a repair as a button that opens it, or as plain text when there is no way
 * to open it.
 */
import { useText } from '#core/l10n/language.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { casePath } from '#features/cases/index.ts';
import styles from './case-link.module.css';
import { openRepair } from './texts.ts';

export function CaseLink({ id, reference }: { id: string; reference: string }) {
  const t = useText();
  const open = useWayTo()(casePath(id));
  const shown = <bdi dir="ltr">{reference}</bdi>;
  if (!open) return shown;
  return (
    <button
      type="button"
      className={styles.link}
      onClick={(event) => {
        // Keeps the click from also reaching a row or card around the button.
        event.stopPropagation();
        open();
      }}
      aria-label={t(openRepair, { reference })}
      data-testid={`part-case-link.${id}`}
    >
      {shown}
    </button>
  );
}
