import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { casePath } from '#features/cases/index.ts';
import styles from './case-link.module.css';
import { openRepair } from './texts.ts';

export function CaseLink({ id, reference }: { id: string; reference: string }) {
  const t = useText();
  const navigator = useNavigator();
  return (
    <button
      type="button"
      className={styles.link}
      onClick={(event) => {
        event.stopPropagation();
        void navigator.push(casePath(id));
      }}
      aria-label={t(openRepair, { reference })}
      data-testid={`part-case-link.${id}`}
    >
      <bdi dir="ltr">{reference}</bdi>
    </button>
  );
}
