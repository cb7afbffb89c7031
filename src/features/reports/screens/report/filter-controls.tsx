/*
 * Maps each filter key to the component that edits it. Most are thin wrappers that watch a
 * provider, turn its data into options and leave the menu to Choice; the two thresholds use
 * ThresholdFilter instead. All of them show the value in `chosen` and report a new one through
 * `change`, without state of their own. A control whose options come from a provider also names it
 * in `reads`, which ReportScreen gathers for its own `reads`.
 */
import type { ComponentType } from 'react';
import { paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { all, allFeminine } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions, namedOptions, type Option } from '#core/ui/fields/option.ts';
import { customerTagOptionsProvider } from '#features/customers/data/index.ts';
import { partCategoriesProvider, partSuppliersProvider } from '#features/parts/data/index.ts';
import type { ChosenFilterKey, ChosenFilters } from '../../data/report/filters.ts';
import { filterTitles } from '../../data/report/titles.ts';
import { ThresholdFilter } from './threshold-filter.tsx';

interface ControlProps {
  chosen: ChosenFilters;
  /**
   * Takes only the filter that changed. The filter bar merges it with the rest, so a control must
   * not pass on the other choices. A value of undefined removes the filter.
   */
  change: (one: ChosenFilters) => void;
}

type FilterControl = ComponentType<ControlProps> & {
  /** Names what there is to choose from, if it has to be read first. */
  readonly reads?: () => readonly LiveProvider<unknown>[];
};

/** The control for each filter. It is hidden if there is nothing to choose from. */
export const filterControls: Readonly<Record<ChosenFilterKey, FilterControl>> = {
  branchId: Branch,
  technicianId: Technician,
  categoryId: Category,
  partCategoryId: PartCategory,
  method: Method,
  supplierId: Supplier,
  tag: Tag,
  minAmount: LeastAmount,
  minDays: LeastDays,
};

function Branch(props: ControlProps) {
  // Data that is not there yet counts as an empty list, here and in the other controls.
  const branches = useWatch(workableBranchesProvider).data ?? [];
  // A single branch leaves nothing to choose. If one is already chosen, though, the control must
  // stay, or the member could not remove a filter that still applies.
  const isChoice = branches.length > 1 || props.chosen.branchId !== undefined;
  return isChoice && <Choice {...props} of="branchId" options={namedOptions(branches)} feminine />;
}

// Assigned after filterControls is built, yet found through it, since the record holds this same
// function object. A control that starts to watch another provider for its options should name it
// here too.
Branch.reads = () => [workableBranchesProvider];

/** Hidden from members who only see their own repairs. */
function Technician(props: ControlProps) {
  const technicians = useWatch(techniciansProvider).data ?? [];
  // With no viewer the comparison is false, so the control stays hidden until it is known that the
  // member sees all repairs.
  const seesOthers = useWatch(viewerProvider)?.seesRepairs === 'all';
  return seesOthers && <Choice {...props} of="technicianId" options={namedOptions(technicians)} />;
}

Technician.reads = () => [techniciansProvider];

function Category(props: ControlProps) {
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  // useNamed is a hook, so it has to run on every render and must not move behind a condition.
  return <Choice {...props} of="categoryId" options={useNamed(categories)} feminine />;
}

Category.reads = () => [deviceCategoriesProvider];

function PartCategory(props: ControlProps) {
  const categories = useWatch(partCategoriesProvider).data ?? [];
  return <Choice {...props} of="partCategoryId" options={useNamed(categories)} feminine />;
}

PartCategory.reads = () => [partCategoriesProvider];

/**
 * Has no `reads`, because the options come from a fixed list of codes.
 */
function Method(props: ControlProps) {
  const options = codeOptions(useText(), paymentMethods);
  // Customer credit is left out of the methods on offer. A stored choice of it would still appear,
  // but as the dash that Choice adds for unknown values.
  const received = options.filter(({ value }) => value !== 'customer_credit');
  return <Choice {...props} of="method" options={received} />;
}

function Supplier(props: ControlProps) {
  const suppliers = useWatch(partSuppliersProvider).data ?? [];
  return <Choice {...props} of="supplierId" options={namedOptions(suppliers)} />;
}

Supplier.reads = () => [partSuppliersProvider];

function Tag(props: ControlProps) {
  const tags = useWatch(customerTagOptionsProvider).data ?? [];
  // A tag is plain text without an id, so the text is both the value that filters and the label.
  return <Choice {...props} of="tag" options={tags.map((value) => ({ value, label: value }))} />;
}

Tag.reads = () => [customerTagOptionsProvider];

/**
 * Unlike the menus, this goes without Choice, as the member enters a limit instead of picking an
 * option. `isMoney` and the money format set it apart from the limit in days.
 */
function LeastAmount({ chosen, change }: ControlProps) {
  return (
    <ThresholdFilter
      name="min-amount"
      label={filterTitles.minAmount}
      isMoney
      value={chosen.minAmount}
      write={useFormats().money}
      onChange={(minAmount) => change({ minAmount })}
    />
  );
}

function LeastDays({ chosen, change }: ControlProps) {
  return (
    <ThresholdFilter
      name="min-days"
      label={filterTitles.minDays}
      value={chosen.minDays}
      write={useFormats().quantity}
      onChange={(minDays) => change({ minDays })}
    />
  );
}

/**
 * The keys also define which filters Choice accepts, through the type of `of`. The thresholds are
 * therefore absent. Both kinds of category map to the same word, so their menus share the test id
 * report-filter-category.
 */
const testIds = {
  branchId: 'branch',
  technicianId: 'technician',
  categoryId: 'category',
  partCategoryId: 'category',
  method: 'method',
  supplierId: 'supplier',
  tag: 'tag',
};

interface ChoiceProps extends ControlProps {
  of: keyof typeof testIds;
  /**
   * Only value and label are needed, which lets Tag and useNamed build plain objects.
   */
  options: readonly Pick<Option<string>, 'value' | 'label'>[];
  /** Whether the French word for the filter is feminine. */
  feminine?: boolean;
}

/**
 * Picks its value and title by the key in `of`, and reports a change under that same key. Choosing
 * t1 for technicianId calls change({ technicianId: 't1' }).
 */
function Choice({ of, chosen, change, options, feminine }: ChoiceProps) {
  const t = useText();
  const value = chosen[of];
  // The chosen entry was deleted. It still filters the report, so it must stay visible.
  const isGone = value !== undefined && options.every((option) => option.value !== value);
  // A missing entry is added at the end with a dash for a name, so the menu can show that
  // something is chosen and the member can remove it. This also happens while the options are
  // still empty.
  return (
    <FilterMenu
      noneLabel={t(feminine ? allFeminine : all)}
      label={t(filterTitles[of])}
      options={isGone ? [...options, { value, label: '—' }] : options}
      value={value}
      onChange={(value) => change({ [of]: value })}
      testId={`report-filter-${testIds[of]}`}
    />
  );
}

/**
 * For categories, whose names are translated texts. Branches, technicians and suppliers go through
 * namedOptions instead.
 */
function useNamed(categories: readonly { id: string; name: Text }[]) {
  const t = useText();
  return categories.map(({ id, name }) => ({ value: id, label: t(name) }));
}
