import { type ComponentType, createElement, type ReactNode } from 'react';

type ParamName<Path extends string> = Path extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${infer More}`
    ? Name | ParamName<More>
    : Rest
  : never;

type Params<Path extends string> = { readonly [Name in ParamName<Path>]: string };

/** Where a page is, and what it was given on the way. */
export interface At<Path extends string = string> {
  readonly params: Params<Path>;
  /** Nothing when the location lacks it; an empty text when it is there without a value. */
  readonly query: (name: string) => string | undefined;
  /** What the page was pushed with. It does not survive a reload. */
  readonly extra: unknown;
}

export interface Route {
  readonly path: string;
  /** Loads the screen when it is first opened. */
  readonly screen: () => Promise<(at: At) => ReactNode>;
}

type Screen<Props> = () => Promise<ComponentType<Props>>;

/**
 * One location and its screen. The path's parameters are the screen's props, unless a function gives others.
 *
 *     route('/parts/:id', () =>
 *       import('#features/parts/screens/detail/part-detail-screen.tsx').then((file) => file.PartDetailScreen),
 *     )
 */
export function route<Path extends string>(path: Path, screen: Screen<Params<Path>>): Route;
export function route<Path extends string, Props extends object>(
  path: Path,
  screen: Screen<Props>,
  props: (at: At<Path>) => Props,
): Route;
export function route<Path extends string, Props extends object>(
  path: Path,
  screen: Screen<Props>,
  props?: (at: At<Path>) => Props,
): Route {
  return {
    path,
    screen: async () => {
      const component = await screen();
      // The first signature above lets only a screen go without that takes the parameters.
      return (at) => createElement(component, props ? props(at as At<Path>) : (at.params as Props));
    },
  };
}
