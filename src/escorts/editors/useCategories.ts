import { useT } from '#/i18n';
import { CATEGORIES } from '../listing/listing';

/** The categories as options to choose from. */
export function useCategories() {
  const t = useT();
  return CATEGORIES.map((value) => ({ value, label: t(`escortsCategory.${value}`) }));
}
