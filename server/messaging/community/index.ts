/** What the town tells itself. */
export { commentAnswers } from './comments'
export { jobAnswers } from './jobs'
export { postAnswers } from './posts'
export { promotionAnswers } from './promotions'
export { serviceAnswers } from './services'
export { shopPostAnswers } from './shop-posts'
