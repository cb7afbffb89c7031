import { keepLineKey, lineKey } from './line-key.ts';

type LineOf<Value> = Value extends readonly (infer Line extends object)[] ? Line : never;
type Names<T, Value> = { [K in keyof T & string]: T[K] extends Value ? K : never }[keyof T & string];

/** The fields of a form, or of a line in it. */
export interface FormFields<T> {
  readonly values: T;
  /** Changes several fields: `form.change({ method: 'cash', reference: '' })`. */
  change(changes: Partial<T>): void;
  /** The properties for a field: `<TextField {...form.field('name')} label={t(texts.name)} />`. */
  field<K extends keyof T & string>(
    name: K,
  ): { value: T[K]; onChange: (value: T[K]) => void; error: string | undefined };
  /**
   * The same for secrets, such as in a `PasswordField`: `{...form.secret('password')}`. The value is never stored, so after a
   * lock its author has to type it again.
   */
  secret(name: Names<T, string>): SecretInForm;
  /** The properties for a `Checkbox` or `Switch`: `<Checkbox {...form.box('agrees')} label={t(texts.agrees)} />`. */
  box(name: Names<T, boolean>): {
    checked: boolean;
    onChange: (checked: boolean) => void;
    error: string | undefined;
  };
  /** A field's error message, for controls that display it themselves. */
  error(name: keyof T & string): string | undefined;
  /**
   * The lines of a list: `form.lines('phones').map((line) => <PhoneField key={line.key} {...line.field('number')} … />)`. A
   * line without changes remains the same object, so in a long form its component can be a `memo`.
   */
  lines<K extends Names<T, readonly object[]>>(name: K): FormLine<LineOf<T[K]>>[];
  /** Adds a line: `form.addLine('phones', { number: '' })`. */
  addLine<K extends Names<T, readonly object[]>>(name: K, line: LineOf<T[K]>): void;
  /**
   * Changes the latest lines, for input that can be faster than drawing, such as scanned codes: `form.changeLines('parts',
   * (lines) => withOneMore(lines, part))`. Lines that keep their position keep their identity.
   */
  changeLines<K extends Names<T, readonly object[]>>(
    name: K,
    change: (lines: readonly LineOf<T[K]>[]) => readonly LineOf<T[K]>[],
  ): void;
}

/** A field whose value is never stored. */
export interface SecretInForm {
  value: string;
  onChange: (value: string) => void;
  error: string | undefined;
  isSecret: true;
}

export interface FormLine<T> extends FormFields<T> {
  readonly key: number | string;
  /** The server's objection to the whole line. */
  refusal(): string | undefined;
  remove(): void;
}

interface Place<T> {
  readonly values: T;
  /** The beginning of the fields' paths, such as `phones.0.` for the first phone. */
  readonly path: string;
  readonly errors: FormErrors;
  readonly update: (change: (latest: T) => T) => void;
  readonly known: KnownLines;
  /** Collects the paths of fields with secrets. */
  readonly secrets: Set<string>;
}

interface FormErrors {
  /** A field's error message. */
  of(path: string): string | undefined;
  /** Whether there is an error in a line or about it. */
  areIn(line: string): boolean;
}

/** The lines as last drawn, by their values. */
export type KnownLines = WeakMap<object, { readonly at: string; readonly line: unknown }>;

export function formFields<T>({ values, path, errors, update, known, secrets }: Place<T>): FormFields<T> {
  const change = (changes: Partial<T>) => update((latest) => ({ ...latest, ...changes }));
  const setter = (name: keyof T) => (value: unknown) => change({ [name]: value } as Partial<T>);
  const changeLines = (name: keyof T, with_: (lines: readonly object[]) => readonly object[]) =>
    update((latest) => ({ ...latest, [name]: with_(latest[name] as readonly object[]) }));
  const fieldOf = <K extends keyof T & string>(name: K) => ({
    value: values[name],
    onChange: setter(name),
    error: errors.of(path + name),
  });
  return {
    values,
    change,
    field: fieldOf,
    secret(name) {
      secrets.add(path + name);
      return { ...fieldOf(name), value: String(values[name]), isSecret: true };
    },
    box: (name) => ({
      checked: values[name] === true,
      onChange: setter(name),
      error: errors.of(path + name),
    }),
    error: (name) => errors.of(path + name),
    lines: <K extends Names<T, readonly object[]>>(name: K) =>
      (values[name] as readonly LineOf<T[K]>[]).map((line, index) => {
        const at = `${path}${name}.${index}`;
        const before = known.get(line);
        if (before?.at === at && !errors.areIn(at)) return before.line as FormLine<LineOf<T[K]>>;
        const key = lineKey(line);
        const isOther = (other: object) => lineKey(other) !== key;
        const drawn: FormLine<LineOf<T[K]>> = {
          key,
          refusal: () => errors.of(at),
          remove: () => changeLines(name, (lines) => lines.filter(isOther)),
          ...formFields({
            values: line,
            path: `${at}.`,
            errors,
            known,
            secrets,
            update: (edit) =>
              changeLines(name, (lines) =>
                lines.map((other) =>
                  isOther(other) ? other : keepLineKey(other, edit(other as typeof line)),
                ),
              ),
          }),
        };
        // A line with an error is drawn every time, so that its message is up to date.
        if (errors.areIn(at)) known.delete(line);
        else known.set(line, { at, line: drawn });
        return drawn;
      }),
    addLine: (name, line) => changeLines(name, (lines) => [...lines, { ...line }]),
    changeLines: (name, change) =>
      changeLines(name, (lines) => {
        const changed = change(lines as Parameters<typeof change>[0]);
        lines.forEach((line, index) => {
          const next = changed[index];
          if (next && !lines.includes(next)) keepLineKey(line, next);
        });
        return changed;
      }),
  };
}
