/** For the few things that Firefox does differently and does not tell otherwise. */
export const isFirefox = () => CSS.supports('-moz-appearance: none');
