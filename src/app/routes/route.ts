import { type ComponentType, createElement, type ReactNode } from 'react';
import type { LiveProvider } from '#core/providers/index.ts';

type ParamName<Path extends string> = Path extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${infer More}`
    ? Name | ParamName<More>
    : Rest
  : never;

type Params<Path extends string> = { readonly [Name in ParamName<Path>]: string };

/** The location of a page, and the data it was opened with. */
export interface At<Path extends string = string> {
  readonly params: Params<Path>;
  /** Undefined if the parameter is missing, and an empty text if it has no value. */
  readonly query: (name: string) => string | undefined;
  /** Data that was passed when the page was pushed. It is lost when the app is reloaded. */
  readonly extra: unknown;
}

export interface Route {
  readonly path: string;
  /** Loads the screen when it is opened for the first time. */
  readonly screen: () => Promise<Screen>;
}

export interface Screen {
  readonly draw: (at: At) => ReactNode;
  /** What is read before the screen shows. */
  readonly reads: (at: At) => readonly LiveProvider<unknown>[];
}

type Loads<Props> = () => Promise<
  ComponentType<Props> & { reads?: (props: Props) => readonly LiveProvider<unknown>[] }
>;

/**
 * Connects a location with its screen. The screen's props are the parameters of the path, unless a function returns
 * others.
 *
 *     route('/parts/:id', () =>
 *       import('#features/parts/screens/detail/part-detail-screen.tsx').then((file) => file.PartDetailScreen),
 *     )
 */
export function route<Path extends string>(path: Path, screen: Loads<Params<Path>>): Route;
export function route<Path extends string, Props extends object>(
  path: Path,
  screen: Loads<Props>,
  props: (at: At<Path>) => Props,
): Route;
export function route<Path extends string, Props extends object>(
  path: Path,
  screen: Loads<Props>,
  props?: (at: At<Path>) => Props,
): Route {
  return {
    path,
    screen: async () => {
      const component = await screen();
      // The cast is safe: without `props`, the first signature only accepts screens that take the path's parameters.
      const propsAt = (at: At) => (props ? props(at as At<Path>) : (at.params as Props));
      return {
        draw: (at) => createElement(component, propsAt(at)),
        reads: (at) => component.reads?.(propsAt(at)) ?? [],
      };
    },
  };
}
