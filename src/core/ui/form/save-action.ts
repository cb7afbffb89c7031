/** Saving, as `useAction` gives it: `const save = useAction(() => customers.save(draft), navigator.pop)`. */
export interface SaveAction {
  run: () => unknown;
  busy?: boolean;
  error?: unknown;
}
