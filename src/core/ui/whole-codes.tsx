import styles from './whole-codes.module.css';

/** Text in which references such as ATL-000123 are never broken after the hyphen. */
export function WholeCodes({ children }: { children: string }) {
  return children.split(/([A-Z]+-\d+(?:-R?\d+)?)/).map((piece, index) => {
    const isCode = index % 2 === 1;
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text have no other name than their place
      <span key={index} className={isCode ? styles.code : undefined}>
        {piece}
      </span>
    );
  });
}
